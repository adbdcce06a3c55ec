#include <algorithm>

#include "USLVDBEr.h"
#include "rtl/Program.h"
#include "silniki.h"
#include "zapytanie.h"

namespace {

// A number or a column: needs no parentheses.
bool CzyProste(const AnsiString& wyrazenie)
{
    const std::string& znaki = wyrazenie.Bytes();
    const TSqlScanner rodzaje(znaki);
    constexpr std::string_view dzialania = "+-*/%|&#<>=( \t\r\n";
    for (size_t i = 0; i < znaki.size(); ++i)
        if (rodzaje[i] == TSqlPart::Code && dzialania.find(znaki[i]) != std::string_view::npos)
            return false;
    return true;
}

// A date written as a text, perhaps in parentheses.
bool CzyTekst(const AnsiString& wyrazenie)
{
    const std::string& znaki = wyrazenie.Bytes();
    const TSqlScanner rodzaje(znaki);
    constexpr std::string_view obok = "() \t\r\n";
    bool jest = false;
    for (size_t i = 0; i < znaki.size(); ++i) {
        if (rodzaje[i] != TSqlPart::Text && obok.find(znaki[i]) == std::string_view::npos)
            return false;
        jest = jest || rodzaje[i] == TSqlPart::Text;
    }
    return jest;
}

}    // namespace

TDateTime TSLVBazaDanych::PobierzCzasSerwera()
{
    const TZapytanie czas(*this, "select getdate() as BiezacyCzas");
    return czas.GetEnd() ? Now() : czas.FieldByName("BiezacyCzas")->GetAsDateTime();
}

int TSLVBazaDanych::PobierzAutoId() { return LiczbaSQL(*this, Silnik().ostatnieId, {}, -1); }

void TSLVBazaDanych::UstawIncrementDlaPostgreSQL()
{
    // Other programs draw numbers meanwhile. So setval may only leap far ahead, and only one program at a time; short
    // steps are drawn like theirs.
    ExecSQL(R"(
do $$
declare
    numery record;
    najwiekszy bigint;
    ostatni bigint;
begin
    perform pg_advisory_lock(1328);
    for numery in
        select format('%I.%I', schemat.nspname, sekwencja.relname) as sekwencja, kolumna.attname as kolumna,
            format('%I.%I', schematTabeli.nspname, tabela.relname) as tabela
        from pg_depend zaleznosc
            join pg_class sekwencja on sekwencja.oid = zaleznosc.objid and sekwencja.relkind = 'S'
            join pg_namespace schemat on schemat.oid = sekwencja.relnamespace
            join pg_class tabela on tabela.oid = zaleznosc.refobjid and tabela.relpersistence <> 't'
            join pg_namespace schematTabeli on schematTabeli.oid = tabela.relnamespace
            join pg_attribute kolumna on kolumna.attrelid = tabela.oid and kolumna.attnum = zaleznosc.refobjsubid
        where zaleznosc.classid = 'pg_class'::regclass and zaleznosc.refclassid = 'pg_class'::regclass
    loop
        execute format('select greatest(max(%I), 1) from %s', numery.kolumna, numery.tabela) into najwiekszy;
        execute format('select setval(%L, $1) from %s where last_value < $1 - 1000', numery.sekwencja, numery.sekwencja)
            using najwiekszy;
        execute format('select last_value - case when is_called then 0 else 1 end from %s', numery.sekwencja) into ostatni;
        for i in 1 .. najwiekszy - ostatni loop
            exit when nextval(numery.sekwencja) >= najwiekszy;
        end loop;
    end loop;
    perform pg_advisory_unlock(1328);
exception when others or query_canceled then
    perform pg_advisory_unlock(1328);
    raise;
end $$;)");
}

AnsiString TSLVBazaDanych::DateAdd(const AnsiString& data, const AnsiString& dni, bool samaData) const
{
    const TSilnik& silnik = Silnik();
    AnsiString poczatek = data, liczba = dni, znak;
    if (silnik.dniPrzezInterval) {
        if (CzyTekst(data))
            poczatek = "cast(" + data + " as timestamp)";
        liczba = Replace(Trim(dni), "--", "- -");    // the minus of a minus is no comment
        const bool ujemna = liczba[0] == '-', prosta = CzyProste(Trim(ujemna ? liczba.Substring(1) : liczba));
        znak = ujemna && prosta ? " - " : " + ";
        if (liczba.IsEmpty())
            liczba = " 0 ";
        else if (!prosta)
            liczba = "(" + liczba + ")";
        else if (ujemna)
            liczba.Delete(0, 1);
    }
    return WstawDoSQL(samaData ? silnik.dodajDniDoDaty : silnik.dodajDni, {poczatek, liczba, znak});
}

AnsiString TSLVBazaDanych::WygenerujUUID(bool zPrefiksem)
{
    try {
        return (zPrefiksem ? "M701-" : "") + Program::NewGuid();
    } catch (const Exception&) {
        throw ESLVDBError(bladUUID, "CoCreateGuid", nullptr);
    }
}
