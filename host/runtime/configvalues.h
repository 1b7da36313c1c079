// The doors to the sections "values", "online", "entries" and "paths" of the configuration.
#pragma once

#include <QObject>
#include <QString>
#include <QVariant>

namespace ovrt
{
namespace ovcmc
{
QString value(const QString& group, const QString& key); // empty when absent
// False when absent or no yes or no; `ok` tells which.
bool boolValue(const QString& group, const QString& key, bool* ok = nullptr);
bool support(const QString& key);
} // namespace ovcmc

namespace onlineparams
{
// False when absent; `out` then keeps its value.
bool getParam_extra(const QString& group, const QString& key, QVariant& out);
} // namespace onlineparams

namespace oventrycontrol
{
bool isEntryNeedHide(const QString& key);
// Calls the slot `method`(bool hide, QString key, QString) when the entry changes, for as long as the receiver lives.
void addWatch(const QString& key, QObject* receiver, const QString& method);
} // namespace oventrycontrol

namespace zev
{
QVariant value(const QString& path, const QVariant& defaultValue = {});
// As `value`, but reads the user's file anew first.
QVariant flushRead(const QString& path, const QVariant& defaultValue = {});
// Written to the user's file before it returns; false when that failed.
bool flushWrite(const QString& path, const QVariant& value);
} // namespace zev

inline QVariant zev_value(const QString& path, const QVariant& defaultValue = {})
{
    return zev::value(path, defaultValue);
}
} // namespace ovrt

namespace ovcc
{
inline QVariant value(const QString& path, const QVariant& defaultValue = {})
{
    return ovrt::zev::value(path, defaultValue);
}
} // namespace ovcc
