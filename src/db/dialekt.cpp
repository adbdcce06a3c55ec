#include "USLVDBEr.h"
#include "rtl/Program.h"
#include "silniki.h"
#include "zapytanie.h"

TDateTime TSLVBazaDanych::PobierzCzasSerwera()
{
    const TZapytanie czas(*this, "select getdate() as BiezacyCzas");
    return czas.GetEnd() ? Now() : czas.FieldByName("BiezacyCzas")->GetAsDateTime();
}

int TSLVBazaDanych::PobierzAutoId() { return LiczbaSQL(*this, Silnik().ostatnieId, {}, -1); }

void TSLVBazaDanych::UstawIncrementDlaPostgreSQL()
{
    ExecSQL(R"(
do $$
declare
    polecenie text;
begin
    for polecenie in
        select format('select setval(%L, greatest(max(%I), 1)) from %I.%I',
                      format('%I.%I', schemat.nspname, sekwencja.relname), kolumna.attname, schematTabeli.nspname, tabela.relname)
        from pg_depend zaleznosc
            join pg_class sekwencja on sekwencja.oid = zaleznosc.objid and sekwencja.relkind = 'S'
            join pg_namespace schemat on schemat.oid = sekwencja.relnamespace
            join pg_class tabela on tabela.oid = zaleznosc.refobjid and tabela.relpersistence <> 't'
            join pg_namespace schematTabeli on schematTabeli.oid = tabela.relnamespace
            join pg_attribute kolumna on kolumna.attrelid = tabela.oid and kolumna.attnum = zaleznosc.refobjsubid
        where zaleznosc.classid = 'pg_class'::regclass and zaleznosc.refclassid = 'pg_class'::regclass
    loop
        execute polecenie;
    end loop;
end $$;)");
}

AnsiString TSLVBazaDanych::DateAdd(const AnsiString& data, const AnsiString& dni, bool samaData) const
{
    const TSilnik& silnik = Silnik();
    AnsiString liczba = dni, znak;
    if (silnik.dniBezZnaku) {
        liczba = Trim(dni);
        znak = liczba[0] == '-' ? " - " : " + ";
        if (liczba.IsEmpty())
            liczba = " 0 ";
        else if (liczba[0] == '-')
            liczba.Delete(0, 1);
    }
    return WstawDoSQL(samaData ? silnik.dodajDniDoDaty : silnik.dodajDni, {data, liczba, znak});
}

AnsiString TSLVBazaDanych::WygenerujUUID(bool zPrefiksem)
{
    try {
        return (zPrefiksem ? "M701-" : "") + Program::NewGuid();
    } catch (const Exception&) {
        throw ESLVDBError(bladUUID, "CoCreateGuid", nullptr);
    }
}
