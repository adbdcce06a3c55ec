// The one alarm behind all timers of the layer.
#pragma once

class QObject;

namespace Timers {
void Start(QObject* program);
void Stop();
}
