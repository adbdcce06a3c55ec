#pragma once

// The engine kinds, numbered as saved connections and hosts know them.
enum TSLVRodzajBazyDanych {
    SYBASESQLANY = 0,    // SQL Anywhere 5
    MSSQLSERVER = 1,
    SYBASEASEANY = 2,    // Adaptive Server Anywhere
    POSTGRESQL_8_0 = 3,
    SYBASE_ASE = 4,    // Adaptive Server 11 and later
    MYSQL = 5,         // MariaDB and MySQL
};
