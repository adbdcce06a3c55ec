#include "uruchomienie.h"

#include "USLVDB.h"

Process slvdb::UruchomIZaczekaj(const std::vector<AnsiString>& slowa)
{
    const Process program = Process::Start(slowa);
    while (program.Running()) {
        TSLVBazaDanych::PrzekierujMojFocusNaProces(program.Id());
        Pause(200);
    }
    return program;
}
