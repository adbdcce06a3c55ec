#include "USLVDB.h"
#include "USLVDBEr.h"

// Without the coding of passwords no login can be handed over to another program.
AnsiString TSLVBazaDanych::ZakodowaneHasloBiezacegoUzytkownika()
{
    throw ESLVDBError(bladUruchomieniaAplikacji, "", nullptr);
}

AnsiString TSLVBazaDanych::DekodujHasloUzytkownika(const AnsiString&, const AnsiString&) const
{
    throw ESLVDBError(bladUruchomieniaAplikacji, "", nullptr);
}
