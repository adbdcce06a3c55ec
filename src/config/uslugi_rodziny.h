#pragma once
#include "USLVDBEr.h"

inline namespace slvdb {

// A background service of the family, and all in which one differs from the next.
struct TUslugaRodziny {
    const char* program;    // that does the work, without ".exe"
    const char* nazwa;      // of the system's unit; the connection's name or the service's number follows
    const char* klucz;      // of its settings on this workstation

    // A workstation may also run the program without a service, for one connection.
    const char* autostart;        // by this name it then starts with the system; null: it can't
    bool jedenNaStanowisku;       // no other connection may have the service beside it
    const char* kluczPolaczen;    // of the settings for each connection
    int bladBrakuProgramu;

    // The manager of services knows it by this type; null: the program carries out orders itself.
    const char* typ;
    const char *tytul, *krotko;    // in messages
};

// clang-format off
inline constexpr TUslugaRodziny
    uslugaSerweraKasowego = {"Kastel",   "SvSLVKastel_",  "SerwerKasowy", "Serwer Kasowy", true,  "SerKas", bladBrakSerweraKasowego, "SerwerKasowy", "Serwer Kasowy", "Kastel"},
    uslugaAgenta          = {"SlvAgent", "SvSLVAgent_",   "Agent",        "Agent Selvane", false, "Agent",  bladBrakAgenta,          "SLVAgent",     "SlvAgent",      "Agent"},
    uslugaZamykaniaDnia   = {"SlvZamk",  "SvSLVZamkDnia", "UslugaZamk"};
// clang-format on

// The connection for which this workstation runs the program without a service. False when there is none.
bool OdczytajPraceBezUslugi(const TUslugaRodziny& usluga, AnsiString& polaczenie, bool& autostart);

}    // namespace slvdb
