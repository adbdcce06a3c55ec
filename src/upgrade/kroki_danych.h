#pragma once

class TSLVBazaDanych;

inline namespace slvdb {

// The steps of the data upgrade that do more than grant permissions. Each may run again over its own result, and leaves
// the transaction to its caller.

// Settings: kroki_ustawien.cpp
void KopiujPrzecenyPodatekOdBrutto(TSLVBazaDanych& baza);
void KopiujZakupyVatDetalicznyOdBrutto(TSLVBazaDanych& baza);
void KopiujBlokadeCenyZakupuNaDostawieMP(TSLVBazaDanych& baza);
void KopiujBlokadeDostawcowNaDostawieMP(TSLVBazaDanych& baza);
void KopiujUstawieniaKoduWlasnegoGKT(TSLVBazaDanych& baza);
void PrzeniesFaktOdbZobowNaleznNaWydruku(TSLVBazaDanych& baza);
void KopiujWydaniaWDrodze(TSLVBazaDanych& baza);
void KopiujSlvEDIDostawyWDrodze(TSLVBazaDanych& baza);
void KopiujAnalizeTowWyprzedazowych(TSLVBazaDanych& baza);
void UstawSlvEDIAnalizaKontrNaDost(TSLVBazaDanych& baza);
void KopiujAnalizeKontraktow(TSLVBazaDanych& baza);
void KopiujUstawieniaDostawPaliwa(TSLVBazaDanych& baza);
void UstawFPlatPrzelewOd15k(TSLVBazaDanych& baza);
void RozdzielBlokadeReplikacjiKontrahentow(TSLVBazaDanych& baza);
void UsunEksportJpkCDATAWPolachTxt(TSLVBazaDanych& baza);
void DodajPoziomyRabatowKasowych(TSLVBazaDanych& baza);
void DodajTekstyTytuluPrzelewu(TSLVBazaDanych& baza);

// Templates of spreadsheet imports: import_z_arkusza.cpp
void PrzeniesUstawieniaImportuZArkusza(TSLVBazaDanych& baza);

// E-mail: konfig_email.cpp, konta_email.cpp
void RozdzielKonfiguracjeEmailNaUzytkownikow(TSLVBazaDanych& baza);
void PrzeniesKonfiguracjeEmail(TSLVBazaDanych& baza);    // a failure leaves the e-mail as it was and is logged

// Contractors and the own company: kontrahenci.cpp, and the files named
void DodajOpisyOdbiorcowIDostawcow(TSLVBazaDanych& baza);
void DodajOpisyKlientowLojalnosciowych(TSLVBazaDanych& baza);
void KopiujOpisKontrahentow109(TSLVBazaDanych& baza);
void UjednolicNazwyWojewodztw(TSLVBazaDanych& baza);            // wojewodztwa.cpp
void PrzeniesKontaBankoweKontrahentow(TSLVBazaDanych& baza);    // konta_bankowe.cpp
void UstawKrajFirmy(TSLVBazaDanych& baza);                      // kraj_firmy.cpp
void UtworzHistorieKontrahentow(TSLVBazaDanych& baza);          // historia_kontrahentow.cpp

// Goods, documents, panels: kroki_towarow.cpp
void ZerujPoziomCenTowarow(TSLVBazaDanych& baza);
void UtworzIndeksSklepFlagi(TSLVBazaDanych& baza);
void DodajPanelAktualnosci(TSLVBazaDanych& baza);
void OznaczPaneleJakoZmienione(TSLVBazaDanych& baza);
void UstawGlowneTowaryArtykulow(TSLVBazaDanych& baza);
void DodajNotatkiTowarowSklepuInternetowego(TSLVBazaDanych& baza);
void PrzeklasyfikujWzorce(TSLVBazaDanych& baza);
void ZmienNazwyKategoriiZewnBazy(TSLVBazaDanych& baza);
void DodajDomyslneReguly(TSLVBazaDanych& baza);
void UstawOpcje2Dokumentow146(TSLVBazaDanych& baza);
void OznaczOpakowaniaDRSJakoWlasne(TSLVBazaDanych& baza);

}    // namespace slvdb
