#pragma once

// The programs of the family. A program gives its number to TSLVBazaDanych; sessions, event log and the server's list
// of connections show it.
enum TSLVTypAplikacji {
    typInstalator = 1,
    typKopia = 2,
    typZaplecze = 3,    // the shop's back office
    typPomocnik = 4,
    typKupiec = 5,    // merchant console, at the head office
    typReplikacja = 6,
    typSerwerKasowy = 7,
    typNarzedzieSQL = 8,
    typNarzedzieUpgrade = 10,    // programs of the older upgrades
    typPrzegladarka = 11,
    typHandlowiec = 13,
    typAgent = 14,    // prints labels
    typEDI = 15,
    typAnalizy = 17,
    typAdministratorSQL = 18,
    typArchiwizator = 19,
    typCenyFIFO = 20,
    typSklepInternetowy = 21,
    typUslugaIntegracji = 23,
    typZamykanieDnia = 24,
    typUsluga = 25,
    typImportEksport = 26,
    typUslugaERP = 27,
    typKonfigurator = 28,
    typMonitor = 29,
    typKopia2 = 30,
    typOdczytDanych = 32,    // takes every database as it is, whatever its structure; may also write
    typPanele = 33,
    typGastronomia = 36,
    typRaporty = 37,
    typUslugaUrzadzen = 38,
    typRaportyKupca = 39,
    typSerwis = 40,
    typHarmonogram = 41,
    typPlatformaSklepow = 42,
    typZamowienia = 43,
    typKaucje = 44,
    typEFaktury = 45,
};

// What a program may do to the database's structure while it connects.
struct TSLVPrawaStruktury {
    bool tworzyRejestr = true;      // of the structure changes
    bool wymagaPoziomu = true;      // works with today's structure only
    bool robiZmiany = true;         // the missing ones
    bool oddajeZmiany = false;      // leaves them to the programs beside it, and doesn't work without them
    bool sprawdzaUpgrade = true;    // whether the older upgrades have been made
};

// Everything in which the programs differ. What a row of the table leaves out is as here, and so is a number without a
// row. A new difference is a new property: ask for it with baza.Aplikacja.
struct TSLVAplikacja {
    int typ = -1;
    const char* nazwa = nullptr;    // for the server's list of connections
    TSLVPrawaStruktury struktura;

    bool bezLudzi = false;                // nobody sits in front of it: failures in place of questions
    bool robiUpgradeDanych = false;       // when it is newer than the shop's data
    bool piszeWpisyUpgrade = false;       // records of the older upgrades
    bool wpuszczaNieaktywnych = false;    // users who may no longer log in elsewhere
    bool pamietaUzytkownika = false;      // the login dialog offers him again
    bool ostrzegaPoLogowaniu = false;     // of what is wrong with the server or the shop's data
    bool logujeZLiniiPolecen = false;     // as its command line says; "-NoCparErr" there hides what fails
    bool pytaOHasloSerwisowe = false;     // after each login, and lets in only users of the SQL tool
    bool wczytujeMniejTowarow = false;    // the fields that tills and labels need
    bool wysylaPoJednym = false;          // rows, where the engine asks replication for it
    bool dlaCentrali = false;             // works for the head office, whatever the edition

    static const TSLVAplikacja& Typu(int typ);
};
