#pragma once
#include "USLVDB.h"
#include "rtl/Exceptions.h"

// Work with a transaction of its own: done again when the engine has ended that in favour of another program's. Inside
// an open transaction it runs once, since all before it is lost as well.
template <class TPraca>
auto PowtarzajPoDeadlocku(const TMCustomDBLink& link, TPraca praca)
{
    constexpr int proby = 10;
    const bool wlasna = !link.GetInTransaction();
    for (int i = 1;; i++)
        try {
            return praca();
        } catch (const Exception& blad) {
            if (!wlasna || i == proby || !TSLVBazaDanych::CzyPowtorzycPoDeadlocku(&blad))
                throw;
        }
}
