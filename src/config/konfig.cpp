#include <set>

#include "USLVDB.h"
#include "USLVDBEr.h"
#include "parametry.h"
#include "transakcja.h"
#include "zapytanie.h"

namespace {

// Where a set of settings lies, a row for each, and the statements on it. Names and values come as literals.
class TZbior {
public:
    virtual ~TZbior() = default;
    virtual AnsiString Odczyt() const = 0;          // columns: name, value
    virtual AnsiString Usun(const AnsiString& nazwa) const = 0;
    virtual AnsiString Zmien(const AnsiString& nazwa, const AnsiString& wartosc) const = 0;
    virtual AnsiString Dodaj(const AnsiString& nazwa, const AnsiString& wartosc) const = 0;
};

class TGrupaKonfig : public TZbior {
public:
    explicit TGrupaKonfig(const AnsiString& grupa) : FGrupa(grupa) {}
    AnsiString Odczyt() const override
    {
        return "select ParNazwa, ParWartosc from Konfig where ParGrupa = " + FGrupa;
    }
    AnsiString Usun(const AnsiString& nazwa) const override
    {
        return "delete from Konfig\r\nwhere ParGrupa = " + FGrupa + "\r\nand   ParNazwa = " + nazwa + "\r\n";
    }
    AnsiString Zmien(const AnsiString& nazwa, const AnsiString& wartosc) const override
    {
        return "update Konfig set ParWartosc = " + wartosc +
               "\r\nwhere ParGrupa = " + FGrupa + "\r\nand   ParNazwa = " + nazwa + "\r\n";
    }
    AnsiString Dodaj(const AnsiString& nazwa, const AnsiString& wartosc) const override
    {
        return "insert into Konfig (ParGrupa, ParNazwa, ParWartosc)\r\n"
               "values (" + FGrupa + ", " + nazwa + ", " + wartosc + ")";
    }

private:
    AnsiString FGrupa;                  // literal
};

// Settings of one record of the shop database, in the table Zasob or one of its form.
class TZasobRekordu : public TZbior {
public:
    TZasobRekordu(const AnsiString& tabela, int kodTabeli, int id, int sklepId)
        : FTabela(tabela), FKodTabeli(ToText(kodTabeli)), FId(ToText(id)), FSklepId(sklepId > 0 ? ToText(sklepId) : "")
    {
    }
    AnsiString Odczyt() const override
    {
        return "select Typ, Sciezka from " + FTabela + " where Tabela = " + FKodTabeli + " and Id = " + FId + "\r\n" + Sklep();
    }
    AnsiString Usun(const AnsiString& nazwa) const override { return "delete from " + FTabela + Wiersz(nazwa); }
    AnsiString Zmien(const AnsiString& nazwa, const AnsiString& wartosc) const override
    {
        return "update " + FTabela + " set Sciezka = " + wartosc + Wiersz(nazwa);
    }
    AnsiString Dodaj(const AnsiString& nazwa, const AnsiString& wartosc) const override
    {
        const bool sklep = !FSklepId.IsEmpty();
        return "insert into " + FTabela + " (Tabela, Id, Typ, Sciezka" + (sklep ? ", SklepId" : "") + ")\r\n"
               "values (" + FKodTabeli + ", " + FId + ", " + nazwa + ", " + wartosc + (sklep ? ", " + FSklepId : "") + ")";
    }

private:
    AnsiString Wiersz(const AnsiString& nazwa) const
    {
        return "\r\nwhere Tabela = " + FKodTabeli + "\r\nand   Id = " + FId + "\r\nand   Typ = " + nazwa + "\r\n" + Sklep();
    }
    AnsiString Sklep() const { return FSklepId.IsEmpty() ? AnsiString() : " and SklepId = " + FSklepId; }

    AnsiString FTabela, FKodTabeli, FId;
    AnsiString FSklepId;                // empty: the table has no such column
};

void WymagajPolaczenia(TSLVBazaDanych& baza)
{
    if (!baza.GetPolaczenieAktywne())
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
}

AnsiString WymaganaGrupa(const AnsiString& grupa)
{
    if (Trim(grupa).IsEmpty())
        throw ESLVDBError(bladGrupaKonfiguracji, "", nullptr);
    return Trim(grupa);
}

AnsiString Tekst(TKMQuery& wiersz, int kolumna) { return Trim(wiersz.GetFields(kolumna)->GetAsString()); }

// Makes the stored rows equal to the named parameters of the set; rows that hold the same are not touched.
void Uzgodnij(TSLVBazaDanych& baza, const TMConfig& parametry, const TZbior& zbior, const AnsiString& komentarz)
{
    TTransakcja transakcja(baza, TTransakcja::WlasnaAlboOtwarta);
    std::vector<AnsiString> usuniecia, zapisy;
    std::set<const TMCfgParam*> obecne;
    for (TZapytanie wiersze(baza, komentarz + zbior.Odczyt()); !wiersze.GetEnd(); wiersze.Next()) {
        const AnsiString nazwa = baza.Literal(wiersze.GetFields(0)->GetAsString());     // as stored, blanks and all
        const TMCfgParam* parametr = Tekst(wiersze, 0).IsEmpty() ? nullptr : parametry.FindParam(Tekst(wiersze, 0));
        obecne.insert(parametr);
        if (!parametr)
            usuniecia.push_back(zbior.Usun(nazwa));
        else if (const AnsiString wartosc = Trim(parametr->GetValue()); wartosc != Tekst(wiersze, 1))
            zapisy.push_back(zbior.Zmien(nazwa, baza.Literal(wartosc)));
    }
    for (int i = 0; i < parametry.Params.GetCount(); i++) {
        const TMCfgParam* parametr = parametry.Params.GetParams(i);
        const AnsiString nazwa = Trim(parametr->GetName());
        if (!nazwa.IsEmpty() && !obecne.contains(parametr))
            zapisy.push_back(zbior.Dodaj(baza.Literal(nazwa), baza.Literal(Trim(parametr->GetValue()))));
    }
    for (const auto* polecenia : {&usuniecia, &zapisy})
        for (const AnsiString& sql : *polecenia)
            baza.ExecSQL(sql);
    transakcja.Koniec();
}

}

void TSLVBazaDanych::WczytajKonfiguracje(TMConfig* zbior, const AnsiString& grupa, bool komentarz)
{
    WymagajPolaczenia(*this);
    const TGrupaKonfig wiersze(Literal(WymaganaGrupa(grupa)));
    OznaczNieodczytane(*zbior);
    const AnsiString opis = komentarz ? "/* Odczyt parametrow konfiguracji */\r\n" : "";
    for (TZapytanie wiersz(*this, opis + wiersze.Odczyt()); !wiersz.GetEnd(); wiersz.Next())
        if (const AnsiString nazwa = Tekst(wiersz, 0); !nazwa.IsEmpty()) {
            TMCfgParam& parametr = ParametrONazwie(*zbior, nazwa);
            parametr.SetValue(Tekst(wiersz, 1));
            parametr.ReadState = 0;
        }
}

void TSLVBazaDanych::ZapiszKonfiguracje(TMConfig* zbior, const AnsiString& grupa)
{
    WymagajPolaczenia(*this);
    Uzgodnij(*this, *zbior, TGrupaKonfig(Literal(WymaganaGrupa(grupa))),
             "/* Odczyt porownawczy przed zapisem parametrow konfiguracji */\r\n");
    WczytajKonfiguracje(zbior, grupa, true);
}

void TSLVBazaDanych::SzybkoOdswiezKonfiguracje(TMConfig* zbior, const AnsiString& grupa)
{
    WymagajPolaczenia(*this);
    if (Trim(grupa).IsEmpty())
        return;
    const AnsiString sql = "/* Odswiezanie parametrow konfiguracji */\r\n" + TGrupaKonfig(Literal(Trim(grupa))).Odczyt();
    for (TZapytanie wiersz(*this, sql); !wiersz.GetEnd(); wiersz.Next())
        if (TMCfgParam* parametr = zbior->FindParam(Tekst(wiersz, 0)))
            parametr->SetValue(Tekst(wiersz, 1));
}

void TSLVBazaDanych::WczytajGrupyKonfiguracji(TStringList* lista)
{
    lista->Clear();
    WymagajPolaczenia(*this);
    for (TZapytanie wiersz(*this, "select distinct ParGrupa from Konfig order by ParGrupa"); !wiersz.GetEnd(); wiersz.Next())
        if (const AnsiString grupa = Tekst(wiersz, 0); !grupa.IsEmpty())
            lista->Add(grupa);
}

void TSLVBazaDanych::WczytajKonfiguracjeZZasob(TMConfig* zbior, int kodTabeli, int id)
{
    WczytajKonfiguracjeJakZZasob(zbior, kodTabeli, id, "Zasob", -1);
}

void TSLVBazaDanych::ZapiszKonfiguracjeDoZasob(TMConfig* zbior, int kodTabeli, int id)
{
    ZapiszKonfiguracjeJakDoZasob(zbior, kodTabeli, id, "Zasob", -1);
}

void TSLVBazaDanych::WczytajKonfiguracjeJakZZasob(TMConfig* zbior, int kodTabeli, int id, const AnsiString& tabela, int sklepId)
{
    WymagajPolaczenia(*this);
    const AnsiString sql = "/* Odczyt parametrow z tabeli " + tabela + " */\r\n" +
                           TZasobRekordu(tabela, kodTabeli, id, sklepId).Odczyt();
    for (TZapytanie wiersz(*this, sql); !wiersz.GetEnd(); wiersz.Next())
        if (const AnsiString nazwa = Tekst(wiersz, 0); !nazwa.IsEmpty())
            ParametrONazwie(*zbior, nazwa).SetValue(Tekst(wiersz, 1));
}

void TSLVBazaDanych::ZapiszKonfiguracjeJakDoZasob(TMConfig* zbior, int kodTabeli, int id, const AnsiString& tabela, int sklepId)
{
    WymagajPolaczenia(*this);
    Uzgodnij(*this, *zbior, TZasobRekordu(tabela, kodTabeli, id, sklepId),
             "/* Odczyt porownawczy przed zapisem parametrow do tabeli " + tabela + " */\r\n");
}
