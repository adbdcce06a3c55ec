#pragma once
#include "USLVERR.h"

// The numbers that the library raises; hosts raise others of the same table.
enum TSLVKodBledu {
    bladWersjaBazy = 1000,
    bladKonfiguracjiPolaczenia = 1001,
    bladBrakPolaczenia = 1002,
    bladBrakIdentyfikatora = 1003,
    bladBrakUzytkownika = 1004,
    bladTransakcjaOtwarta = 1005,
    bladZleHaslo = 1006,
    bladBrakTransakcji = 1007,
    bladGrupaKonfiguracji = 1009,
    bladTylkoDoOdczytu = 1014,
    bladPolaczenieOtwarte = 1015,
    bladOdczytuTowaru = 1016,
    bladBrakAdministratora = 1017,
    bladBrakUprawnien = 1018,
    bladHasloSerwisowe = 1021,
    bladBrakSerweraKasowego = 1022,
    bladBrakProgramuUpgrade = 1023,
    bladBrakPliku = 1024,
    bladBrakProgramu = 1027,
    bladOdczytuFlag = 1028,
    bladBrakPrawaLogowania = 1029,
    bladBrakAgenta = 1030,
    bladAgentPracuje = 1031,
    bladAgentUtracilWpis = 1032,
    bladAgentDrugiWpis = 1033,
    bladUpgradeStruktury = 1050,
    bladStarySilnik = 1051,
    bladSilnikRuntime = 1052,
    bladBrakUpgradeWpisow = 1056,
    bladBrakUpgradeStruktury = 1057,
    bladNieznanyUpgrade = 1059,
    bladTrwaRozliczanie = 1060,
    bladPrzerwaneRozliczanie = 1061,
    bladWielkoscLiterTabel = 1062,
    bladBrakParametru = 1065,
    bladTypParametru = 1066,
    bladWeryfikacjiStruktury = 1067,
    bladUUID = 1068,
    bladZaMaloParametrow = 1101,
    bladKopiowaniaPliku = 1102,
    bladPrzenoszeniaPliku = 1103,
    bladUsuwaniaPliku = 1104,
    bladUruchomieniaAplikacji = 1105,
    bladSkryptBezPolaczenia = 1106,
    bladSkryptNieRozlaczono = 1107,
    bladZmianyKatalogu = 1108,
    bladZabronionePolecenie = 1109,
};

// A failure of the database object and of what stands on it. From 1100 on: failures of archive scripts.
class ESLVDBError : public ESLVExceptionBase {
public:
    // The extra text is the variable part of the description (a path, a program, a parameter); most codes have none.
    ESLVDBError(int kod, const AnsiString& dodatek, const Exception* przyczyna);

    const AnsiString& GetDodatek() const { return FDodatek; }
    int MacIcon() const override;
    AnsiString MacTitle() const override;
    ESLVDBError* Clone() const override;            // the same code only; Assign takes over the rest
    void Assign(const EMException* zrodlo) override;
    AnsiString GetSLVCodePrefix() const override;
    void GetSLVAttributes(AnsiString& komunikat, AnsiString& opis) const override;

private:
    AnsiString FDodatek;
};
