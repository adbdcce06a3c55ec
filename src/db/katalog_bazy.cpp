#include "USLVDBEr.h"
#include "rtl/Files.h"
#include "silniki.h"
#include "teksty.h"
#include "zapytanie.h"

namespace {

// SQL Anywhere keeps tables of its own under dbo, made before any of the shop's.
AnsiString TabeleWgWlasciciela(TSLVBazaDanych& baza, const TSilnik& silnik)
{
    const char* wlasciciel = "select top 1 user_id from SYS.SYSUSERPERM where user_name = {0}";
    const int dba = LiczbaSQL(baza, wlasciciel, {"DBA"}, 1), dbo = LiczbaSQL(baza, wlasciciel, {"dbo"}, 3);
    const int pierwsza = LiczbaSQL(baza,
                                   "SELECT top 1 table_id\r\n"
                                   "FROM systable\r\n"
                                   "WHERE table_type = 'BASE' and primary_root <> 0 and creator = {0}\r\n"
                                   "order by table_id",
                                   {dba});
    return ZlozSQL(*baza.FLinkGlowny, silnik.listaTabel, {dba, dbo, pierwsza});
}

// What the server says of itself; empty where there is nothing to ask or no answer.
AnsiString OdpowiedzSerwera(TSLVBazaDanych& baza, const char* sql)
{
    if (!sql)
        return "";
    try {
        TZapytanie odpowiedz(baza, sql);
        return odpowiedz.GetEnd() ? "" : Trim(odpowiedz.GetFields(0)->GetAsString());
    } catch (const std::exception&) {
        return "";
    }
}

bool Odpowiedz(bool tak, bool zglosBlad, int kod)
{
    if (tak && zglosBlad)
        throw ESLVDBError(kod, "", nullptr);
    return tak;
}

}    // namespace

bool TSLVBazaDanych::SprawdzCzyJestTabelaONazwie(const AnsiString& tabela)
{
    return !TZapytanie(*this, Silnik().tabela, {tabela}).GetEnd();
}

bool TSLVBazaDanych::SprawdzCzyJestKolumnaONazwieWTabeliONazwie(const AnsiString& kolumna, const AnsiString& tabela,
                                                                const AnsiString& warunek)
{
    const AnsiString gdzie = Trim(warunek).IsEmpty() ? "" : " where " + warunek;
    return TZapytanie(*this, "select * from " + tabela + gdzie + "\r\n").FindField(kolumna) != nullptr;
}

bool TSLVBazaDanych::SprawdzCzyJestPoleTowarZmianaIstotna()
{
    return SprawdzCzyJestKolumnaONazwieWTabeliONazwie("ZmianaIstotna", "Towar", "TowId = -1");
}

bool TSLVBazaDanych::SprawdzCzyTypPolaKolumnyWTabeliSieZgadza(const AnsiString& kolumna, const AnsiString& tabela,
                                                              const AnsiString& typ)
{
    const TSilnik& silnik = Silnik();
    const AnsiString szukany = silnik.typCalkowity && (typ == "int" || typ == "numeric") ? silnik.typCalkowity : typ;
    const TZapytanie pole(*this, silnik.typKolumny, {tabela, kolumna});
    return !pole.GetEnd() && AnsiCompareText(pole.FieldByName("TypDanych")->GetAsString(), szukany) == 0;
}

bool TSLVBazaDanych::SprawdzCzyJestFunkcjaONazwie(const AnsiString& nazwa)
{
    return DlaLinkuSprawdzCzyJestFunkcjaONazwie(FLinkGlowny.get(), nazwa);
}

bool TSLVBazaDanych::CzySybase5(bool zglosBlad)
{
    return Odpowiedz(OdpowiedzSerwera(*this, Silnik().wersjaSerwera).Bytes().starts_with("5."), zglosBlad,
                     bladStarySilnik);
}

bool TSLVBazaDanych::CzySybaseRuntime(bool zglosBlad)
{
    const AnsiString odpowiedz = OdpowiedzSerwera(*this, Silnik().serwerRuntime);
    return Odpowiedz(odpowiedz[0] == 'Y' || odpowiedz[0] == 'y', zglosBlad, bladSilnikRuntime);
}

bool TSLVBazaDanych::CzyBylUpgradeStruktury_7_3(int numer) { return FWykonaneZmianyStruktury.Contains(numer); }

bool TSLVBazaDanych::SprawdzCzyJestUpgradeStruktury(int numer, bool zglosBlad)
{
    const bool jest = FWersjaBazy == "7.3" && CzyBylUpgradeStruktury_7_3(numer);
    if (!jest && zglosBlad)
        throw Exception(TekstBazy("TSLVBazaSprawdzCstr", "Brak wymaganego upgrade'u struktury bazy. Nr upgrade'u: ") +
                        ToText(numer));
    return jest;
}

bool TSLVBazaDanych::SprawdzCzySaZmianyDlaPartiiMag(bool zglosBlad)
{
    const bool sa = SprawdzCzyJestUpgradeStruktury(1170, false) && SprawdzCzyJestUpgradeStruktury(1171, false);
    if (!sa && zglosBlad)
        throw Exception(TekstBazy("Exceptio", "Struktura bazy nie gotowa dla partii towarów"));
    return sa;
}

void TSLVBazaDanych::PobierzListeTabel(TStringList* lista)
{
    const TSilnik& silnik = Silnik();
    TZapytanie tabele(*this, silnik.tabeleWgWlasciciela ? TabeleWgWlasciciela(*this, silnik) : silnik.listaTabel);
    for (; !tabele.GetEnd(); tabele.Next())
        lista->Add(tabele.GetFields(0)->GetAsString());
}

bool TSLVBazaDanych::CzyMoznaZapisacPlikWKatalogu(const AnsiString& katalog) { return Files::MayWrite(katalog); }
