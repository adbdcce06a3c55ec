#include "tollib/Driver.h"

inline namespace rtl {
namespace Seams {
std::function<std::unique_ptr<TMDriverConnection>(const AnsiString&, int)> DatabaseDriver;
}
}
