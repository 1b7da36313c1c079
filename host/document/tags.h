// Named texts on a shape, slide, layout or master. Reading is a look-up in a list that is parsed once.
// Names are exact, case included. Writing is legal at any time and makes no undo step of its own.
#pragma once

#include "host/base/result.h"
#include "host/package/forward.h"

#include <QString>

#include <optional>

class AbstractModel;

class Tags
{
public:
    explicit Tags(AbstractModel& owner);

    int count() const;
    QString name(int position) const; // from 0; empty beyond the end
    QString value(int position) const;
    QString value(const QString& name) const; // empty when missing
    bool contains(const QString& name) const;

    HRESULT add(const QString& name, const QString& value); // at the end, or in place of the old value
    HRESULT remove(const QString& name);                    // 0 also when there is none
    HRESULT clear();

private:
    package::TagStore* store() const; // null while the owner is deleted
    HRESULT set(const QString& name, const std::optional<QString>& value);

    AbstractModel& m_owner;
};
