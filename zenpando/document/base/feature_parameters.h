// Parameters that the server delivers for a feature. The default answers for a value that has not come, is not there or
// is of another type.
#pragma once

#include <QString>

bool jsonBool(int feature, const QString& key, bool otherwise);
int jsonInt(int feature, const QString& key, int otherwise);
QString jsonString(int feature, const QString& key, const QString& otherwise);
