#include "USLVDB.h"
#include "rtl/Program.h"
#include "teksty.h"
#include "tollib/TMFile.h"

bool TSLVBazaDanych::CzyLogowac() const { return FLicznikBlokadyLogu <= 0 && !Trim(FPlikLogu->GetPath()).IsEmpty(); }

// Of what the thread of the main link knows. Other threads, which may not ask, tell what it found last.
AnsiString TSLVBazaDanych::NaglowekLogu()
{
    if (Program::ThreadId() == FWatekGlowny)
        ZapamietajStan();
    const TStanDlaLogu& stan = FStanDlaLogu;
    return TekstBazy("TSLVBazaLogujKomstrHdr", "**** LOGINFO **** ") +
           TekstBazy("TSLVBazaLogujKomstrHdr_00001", "APP:") + ToText(TypAplikacji) + "/" + FWersjaProgramu +
           TekstBazy("TSLVBazaLogujKomstrHdr_00002", ";DB:") +
           (stan.Polaczony ? TekstBazy("TSLVBazaLogujKomstrHdr_00004", "ON/")
                           : TekstBazy("TSLVBazaLogujKomstrHdr_00003", "OFF/")) +
           NazwaRodzajuBazyDanych(stan.Rodzaj) + TekstBazy("TSLVBazaLogujKomstrHdr_00005", ";SES:") +
           ToText(stan.SesjaId) + "/" + stan.Stanowisko;
}

void TSLVBazaDanych::ZapamietajStan()
{
    FWatekGlowny = Program::ThreadId();
    FStanDlaLogu = {FLinkGlowny->GetConnected(), FRodzajBazyDanych, FSesjaId, FNazwaStanowiska};
}

// Other programs write to the same file, so it is open only for the moment.
void TSLVBazaDanych::LogujKomunikat(const AnsiString& komunikat)
{
    const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
    if (!CzyLogowac())
        return;
    try {
        const AnsiString naglowek = NaglowekLogu();
        const uint32_t watek = Program::ThreadId();
        const bool nowyNaglowek = !(naglowek == FOstatniNaglowekLogu) || watek != FWatekOstatniegoNaglowka;
        FOstatniNaglowekLogu = naglowek;
        FWatekOstatniegoNaglowka = watek;
        FPlikLogu->Open();
        if (nowyNaglowek)
            FPlikLogu->Log(naglowek);
        FPlikLogu->Log(komunikat);
    } catch (const std::exception&) {    // a full disk must not stop the shop's work
    }
    FPlikLogu->Close();
}

void TSLVBazaDanych::UstawOstatniKontekst(const AnsiString& kontekst)
{
    const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
    FOstatniKontekst = kontekst;
}

AnsiString TSLVBazaDanych::KontekstDump(AnsiString& kontekst)
{
    const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
    kontekst = Trim(FOstatniKontekst);
    AnsiString wynik = TekstBazy("str_00009", "Kontekst: ") + kontekst + "\r\n[T" + ToText(FLicznikTransakcji) +
                       (FTransakcjaWycofana ? "E" : "") + "]\r\n";
    const struct {
        const char* litera;
        const TSLVStanOperacji& stan;
    } operacje[] = {{"X", FStanExecSQL},     {"O", FStanOpen},          {"F", FStanFetch},
                    {"B", FStanBeginUpdate}, {"P", FStanPrepareUpdate}, {"U", FStanSendUpdate}};
    for (const auto& [litera, stan] : operacje)
        wynik += AnsiString("[") + litera + ToText(stan.Licznik) + (stan.Blad ? "E" : "") + "]\r\n" +
                 Trim(stan.OstatniSQL) + "\r\n";
    return wynik;
}
