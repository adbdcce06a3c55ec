#include "USLVDB.h"
#include "USLVDBEr.h"
#include "ostatnie_sql.h"
#include "przepisywanie.h"
#include "rtl/Program.h"
#include "silniki.h"
#include "sklonowany_link.h"
#include "teksty.h"
#include "tollib/TKMQuery.h"
#include "tollib/TMFile.h"
#include "tollib/TdtTools.h"
#include "tollib/TxTools.h"

namespace {

enum TFaza { przed, udana, nieudana };
TFaza Faza(TMQueryContext kontekst) { return static_cast<TFaza>(kontekst % 3); }

AnsiString Naglowek(TMQueryContext kontekst)
{
    switch (kontekst) {
    case qcErrorExecSQL:
        return TekstBazy("str", "Błąd polecenia SQL:\r\n");
    case qcErrorOpen:
        return TekstBazy("str_00001", "Błąd zapytania SQL:\r\n");
    case qcErrorFetch:
        return TekstBazy("str_00002", "Błąd przesuwania kursora dla zapytania SQL:\r\n");
    case qcErrorBeginUpdate:
        return TekstBazy("str_00003", "Błąd rozpoczęcia grupowej modyfikacji, SQL:\r\n");
    case qcErrorPrepareUpdate:
        return TekstBazy("str_00004", "Błąd przygotowania grupowej modyfikacji, SQL:\r\n");
    default:
        return TekstBazy("str_00005", "Błąd przesyłania grupowej modyfikacji, SQL:\r\n");
    }
}

const char* Kierunek(int rodzaj) { return rodzaj == 1 ? "in " : rodzaj == 3 ? "i/o " : "out "; }

AnsiString OpisParametru(const TMParam& parametr, bool ukryj)
{
    static constexpr const char* typy[] = {"str", "int", "flo", "ext", "d/t"};
    AnsiString opis = TekstBazy("str_00006", "\r\nMakro");
    if (parametr.GetKind() != 0)
        opis = TekstBazy("str_00007", "\r\nParametr ") + "[" + Kierunek(parametr.GetKind()) + typy[parametr.GetType()] +
               "]";
    opis += " '" + parametr.GetName() + "': ";
    return opis + (ukryj ? AnsiString("***") : parametr.GetText());
}

AnsiString OpisBledu(const Exception& blad, bool ukryj)
{
    const auto* zTematami = dynamic_cast<const EMException*>(&blad);
    const bool tematy = zTematami && zTematami->GetTopicCount() > 0;    // a closed link gives none
    const AnsiString opis = tematy ? TematyBledu(*zTematami) : blad.GetMessage();
    const int cytat = ukryj ? PoczatekCytatu(opis) : -1;
    return cytat >= 0 ? opis.Substring(0, cytat) + "***\r\n" : opis;
}

// Microsoft SQL Server refuses a query while rows of another one are still unread on the connection.
bool CzyPolaczenieZajete(const AnsiString& komunikat)
{
    const TxTools tekst(komunikat);
    return tekst.ContainsStr("Connection is busy with results for another", true) ||
           tekst.ContainsStr("zajęte wynikami", true) || tekst.ContainsStr("[HY000] [Microsoft]", true);
}

AnsiString OpisPolecenia(const char* nazwa, const TSLVOstatniePolecenie& polecenie, const char* koniec = "\r\n")
{
    if (Trim(polecenie.SQL).IsEmpty())
        return "";
    return AnsiString("[") + nazwa + TdtTools(polecenie.Czas).ToString(13) + "]\r\n" + polecenie.SQL + koniec;
}

}    // namespace

void TSLVBazaDanych::ExecSQL(const AnsiString& sql) { FLinkGlowny->ExecSQL(sql); }

AnsiString TSLVBazaDanych::Literal(const AnsiString& tekst, int limit) const
{
    return FLinkGlowny->Literal(tekst, limit);
}

void TSLVBazaDanych::PowiazQuery(TKMQuery* query)
{
    if (query)
        query->SetLink(FLinkGlowny.get());
}

void TSLVBazaDanych::PowiazModul(TComponent* modul)
{
    for (int i = 0; modul && i < modul->GetComponentCount(); i++)
        PowiazQuery(dynamic_cast<TKMQuery*>(modul->GetComponents(i)));
}

bool TSLVBazaDanych::IsThisABatchSelect(const AnsiString& sql)
{
    const std::string tekst = Trim(sql).Bytes();
    return tekst.size() >= 4 && (tekst.starts_with("--") || tekst.starts_with("/*") || tekst.starts_with("set "));
}

void TSLVBazaDanych::BazaQuery(TMCustomDBLink* link, AnsiString& sql, TMParams* parametry, TMQueryContext kontekst,
                               const Exception* blad)
{
    const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
    if (link == FLinkGlowny.get())
        ZapamietajStan();
    if (Faza(kontekst) == przed)
        PrzedOperacja(link, sql, parametry, kontekst);
    if (Faza(kontekst) == nieudana && CzyLogowac())
        ZalogujBlad(Silnik(link), sql, parametry, kontekst, blad);
    if (link == FLinkGlowny.get())
        ZanotujOperacje(sql, parametry, kontekst);
}

void TSLVBazaDanych::PrzedOperacja(const TMCustomDBLink* link, AnsiString& sql, const TMParams* parametry,
                                   TMQueryContext kontekst)
{
    if (kontekst == qcBeforeFetch || kontekst == qcBeforeSendUpdate)    // their statement has been here already
        return;
    const TSilnik& silnik = Silnik(link);
    if (FOstatnieSQL)
        FOstatnieSQL->ZapamietajOstatniSQL(BezHasel(sql, silnik.skladnia, parametry), kontekst);
    sql = DostosujPolecenie(sql, silnik);
    if (kontekst == qcBeforeExecSQL && CzyTylkoDoOdczytu(link))
        throw ESLVDBError(bladTylkoDoOdczytu, "", nullptr);
}

bool TSLVBazaDanych::CzyTylkoDoOdczytu(const TMCustomDBLink* link) const
{
    const auto* klon = dynamic_cast<const TSklonowanyLink*>(link);
    if (!klon)
        return FTylkoDoOdczytu && FLicznikNeutralizacjiTylkoDoOdczytu <= 0;
    const auto wlasne = FNeutralizacjeWatkow.find(Program::ThreadId());
    return klon->TylkoDoOdczytu && (wlasne == FNeutralizacjeWatkow.end() || wlasne->second <= 0);
}

void TSLVBazaDanych::ZmienNeutralizacje(int o)
{
    const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
    FLicznikNeutralizacjiTylkoDoOdczytu += o;
    const uint32_t watek = Program::ThreadId();
    if ((FNeutralizacjeWatkow[watek] += o) == 0)
        FNeutralizacjeWatkow.erase(watek);
}

void TSLVBazaDanych::ZanotujOperacje(const AnsiString& sql, const TMParams* parametry, TMQueryContext kontekst)
{
    TSLVStanOperacji* const stany[] = {&FStanExecSQL,     &FStanOpen,          &FStanFetch,
                                       &FStanBeginUpdate, &FStanPrepareUpdate, &FStanSendUpdate};
    TSLVStanOperacji& stan = *stany[kontekst / 3];
    if (Faza(kontekst) != przed) {
        --stan.Licznik;
        stan.Blad = stan.Blad || Faza(kontekst) == nieudana;
        return;
    }
    ++stan.Licznik;
    stan.Blad = false;
    stan.OstatniSQL = BezHasel(sql, Silnik().skladnia, parametry);
    if (kontekst == qcBeforeExecSQL) {
        FPoprzedniExecSQL = std::move(FOstatniExecSQL);
        FOstatniExecSQL = {Now(), stan.OstatniSQL};
    } else if (kontekst == qcBeforeOpen && IsThisABatchSelect(sql)) {
        FOstatniBatchSelect = {Now(), stan.OstatniSQL};
    } else if (kontekst == qcBeforeBeginUpdate) {
        FOstatniBeginUpdate = {Now(), stan.OstatniSQL};
    }
}

void TSLVBazaDanych::ZalogujBlad(const TSilnik& silnik, const AnsiString& sql, const TMParams* parametry,
                                 TMQueryContext kontekst, const Exception* blad)
{
    const bool tajne = CzyNazywaHaslo(sql, parametry);
    AnsiString komunikat = Naglowek(kontekst) + BezHasel(sql, silnik.skladnia, parametry);
    for (int i = 0; parametry && i < parametry->GetCount(); ++i)
        komunikat += OpisParametru(*parametry->GetParams(i), tajne);
    if (blad)
        komunikat += "\r\n" + OpisBledu(*blad, tajne);
    if (kontekst == qcErrorOpen && CzyPolaczenieZajete(komunikat)) {
        const TDateTime minuteTemu = Now() - Minutes(1);
        if (FOstatniBatchSelect.Czas > minuteTemu)
            komunikat += OpisPolecenia("Last batch select ", FOstatniBatchSelect);
        if (FOstatniBeginUpdate.Czas > minuteTemu)
            komunikat += OpisPolecenia("Last batch update ", FOstatniBeginUpdate);
        komunikat += OpisPolecenia("Last batch execute 1", FPoprzedniExecSQL) +
                     OpisPolecenia("Last batch execute 2", FOstatniExecSQL, "");
    }
    if (FOstatnieSQL) {
        komunikat += "\r\n";
        AnsiString wpis;
        for (int i = 0; FOstatnieSQL->OstatniSQLDump(i, wpis); ++i)
            komunikat += wpis;
    }
    LogujKomunikat(komunikat);
}
