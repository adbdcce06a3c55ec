#include "tollib/Driver.h"

namespace Seams {
std::function<std::unique_ptr<TMDriverConnection>(const AnsiString&, int)> DatabaseDriver;
}
