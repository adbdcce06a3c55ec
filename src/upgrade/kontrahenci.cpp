#include "kroki_danych.h"
#include "polecenie_sql.h"

void slvdb::DodajOpisyOdbiorcowIDostawcow(TSLVBazaDanych& baza)
{
    constexpr struct {
        int znaczenie;
        const char* rodzaj;
    } noweOpisy[] = {{123, "Odbiorca"}, {124, "Dostawca"}};
    for (const auto& opis : noweOpisy)
        WykonajSQL(baza, R"(
            insert into KontrOpis (KontrId, Znaczenie, Tekst)
            select K.KontrId, {0}, '1'
            from Kontrahent K
            where K.{1} = 1
              and not exists (select O.KontrId from KontrOpis O where O.KontrId = K.KontrId and O.Znaczenie = {0}))",
                   {opis.znaczenie, KodSQL{opis.rodzaj}});
    baza.ExecSQL("update Kontrahent set Zmiana = getdate() where Odbiorca = 1 or Dostawca = 1");
}

void slvdb::DodajOpisyKlientowLojalnosciowych(TSLVBazaDanych& baza)
{
    for (const int znaczenie : {127, 129, 130})
        WykonajSQL(baza, R"(
            insert into KontrOpis (KontrId, Znaczenie, Tekst)
            select K.KontrId, {0}, '0'
            from Kontrahent K
            where K.Odbiorca = 0 and K.Dostawca = 0 and K.Producent = 0
              and not exists (select S.SklepId from Sklep S where S.SklepId = K.KontrId)
              and exists (select L.KontoId from KontoLoj L where L.KontrId = K.KontrId and L.Aktywne <> 0)
              and not exists (select O.KontrId from KontrOpis O where O.KontrId = K.KontrId and O.Znaczenie = {0}))",
                   {znaczenie});
}

void slvdb::KopiujOpisKontrahentow109(TSLVBazaDanych& baza)
{
    for (const int znaczenie : {157, 158})
        WykonajSQL(baza, R"(
            insert into KontrOpis (KontrId, Znaczenie, Tekst)
            select K.KontrId, {0}, K.Tekst
            from KontrOpis K
            where K.Znaczenie = 109
              and exists (select A.KontrId from Kontrahent A where A.KontrId = K.KontrId)
              and not exists (select O.KontrId from KontrOpis O where O.KontrId = K.KontrId and O.Znaczenie = {0}))",
                   {znaczenie});
}
