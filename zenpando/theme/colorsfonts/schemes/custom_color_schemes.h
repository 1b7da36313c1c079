// The user's own colour schemes, as files and as records of the service. The background is one of the four standard
// ones, numbered as backgroundStyleNumber does.
#pragma once

#include "host/base/result.h"
#include "zenpando/web/utils/pomra_requests.h"

namespace drawing
{
class ThemeColorScheme;
}

void addCustomColorScheme(int background, const QString& name, const drawing::ThemeColorScheme& scheme,
                          const PomraRequestDone& done);
void updateCustomColorScheme(int background, const QString& id, const QString& name,
                             const drawing::ThemeColorScheme& scheme, const PomraRequestDone& done);
void deleteCustomColorScheme(const QString& id, const PomraRequestDone& done);

// Under a name that no scheme has yet.
HRESULT saveCustomColorSchemeFile(const drawing::ThemeColorScheme& scheme, QString* name,
                                  const QStringList& taken = {});

QStringList schemeColorNames(const drawing::ThemeColorScheme& scheme); // "#rrggbb"
