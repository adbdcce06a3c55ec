#include "kroki.h"

#include <algorithm>
#include <iterator>

const std::vector<Krok>& slvdb::KrokiStruktury()
{
    static const std::vector<Krok> kroki = [] {
        std::vector<Krok> wszystkie;
        for (auto* zakres : {Kroki1150, Kroki1210, Kroki1231, Kroki1268, Kroki1308})
            std::ranges::move(zakres(), std::back_inserter(wszystkie));
        return wszystkie;
    }();
    return kroki;
}

const Krok* slvdb::ZnajdzKrok(int modId)
{
    const auto krok = std::ranges::find(KrokiStruktury(), modId, &Krok::modId);
    return krok == KrokiStruktury().end() ? nullptr : &*krok;
}
