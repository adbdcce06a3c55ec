#include "klucz_ustawien.h"
#include "ostatnie_sql.h"
#include "rtl/Program.h"
#include "sklonowany_link.h"
#include "tollib/TMFile.h"
#include "tollib/TxTools.h"

TSLVBazaDanych::TSLVBazaDanych(int typAplikacji, const AnsiString& wersjaProgramu, int maskaProcesorow)
    : TypAplikacji(typAplikacji), Aplikacja(TSLVAplikacja::Typu(typAplikacji)), FWersjaProgramu(Trim(wersjaProgramu)),
      FLinkGlowny(std::make_unique<TMOdbcLink>()), FPlikLogu(std::make_unique<TMLogfile>()),
      FOstatnieSQL(TxTools(Program::CommandLine()).ContainsStr("-LastSQLs", true) ? std::make_unique<TOstatnieSQL>()
                                                                                  : nullptr)
{
    FWatekGlowny = Program::ThreadId();
    SLVUseOneProcessor(KluczMaszyny("Instalacja").Sciezka, typAplikacji, maskaProcesorow);
}

TSLVBazaDanych::~TSLVBazaDanych()
{
    try {
        Odlacz();
    } catch (const std::exception&) {    // the links still disconnect as they go
    }
}

void TSLVBazaDanych::SLVUseOneProcessor(const AnsiString& klucz, int typAplikacji, int maska)
{
    try {
        OdczytajPola({HKEY_LOCAL_MACHINE, klucz}, {{"AffMask" + ToText(typAplikacji), &maska}});
        AnsiString wartosc;
        if (Program::HasSwitch("procesor", wartosc) && !wartosc.IsEmpty())
            maska = ToInt(wartosc);
        if (maska > 0)
            Program::UseProcessors(static_cast<uint32_t>(maska));
    } catch (const std::exception&) {    // the program runs on all processors as well
    }
}

bool TSLVBazaDanych::GetPolaczenieAktywne()
{
    if (FLinkGlowny->GetConnected())
        return true;
    const std::unique_lock powrot(FPowrot, std::try_to_lock);
    if (!powrot || !FWypozyczanie || FLinkGlowny->GetConnected())    // another thread was faster, or is logging in
        return FLinkGlowny->GetConnected();
    {
        const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);    // another thread may be disconnecting
        if (FUzId >= 0 && FSesjaId >= 0)
            FUtraconaSesja =
                std::make_unique<TSLVUtraconaSesja>(Uzytkownik(), FSesjaId, FSesjaOdziedziczona, FNazwaPolaczenia,
                                                    FNazwaStanowiska, FWersjaBazy, FWykonaneZmianyStruktury);
    }
    WewnOdlacz();
    return false;
}

bool TSLVBazaDanych::SprawdzCzyPolaczenieAktywne()
{
    try {
        if (!GetPolaczenieAktywne())
            return false;
        PobierzCzasSerwera();
        return true;
    } catch (const std::exception&) {
        return false;
    }
}
