// The one alarm behind all timers of the layer.
#pragma once

class QObject;

inline namespace vcl {
namespace Timers {
void Start(QObject* program);
void Stop();
}
}
