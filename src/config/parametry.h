#pragma once
#include "tollib/TMConfig.h"

inline namespace slvdb {

// The set's parameter of that name, added at the end when there is none.
inline TMCfgParam& ParametrONazwie(TMConfig& zbior, const AnsiString& nazwa)
{
    TMCfgParam* parametr = zbior.FindParam(nazwa);
    if (!parametr) {
        parametr = zbior.Params.Add();
        parametr->SetName(nazwa);
    }
    return *parametr;
}

// Forgets the values, not the parameters.
inline void OznaczNieodczytane(TMConfig& zbior)
{
    for (int i = 0; i < zbior.Params.GetCount(); i++) {
        zbior.Params.GetParams(i)->SetValue("");
        zbior.Params.GetParams(i)->ReadState = -1;
    }
}

}    // namespace slvdb
