// Document properties that users and add-ons define themselves.
#pragma once

#include "host/base/result.h"

#include <pugixml.hpp>

#include <QVariant>

class _Presentation;

class CustomProperties
{
public:
    explicit CustomProperties(_Presentation& presentation);

    enum Type : int { Unreadable = -2, Number = 1, YesNo = 2, Text = 4, Float = 5 };

    int count() const;
    QString name(int number) const; // from 1
    QVariant value(int number) const;
    Type type(int number) const;
    QVariant value(const QString& name) const;               // invalid when missing
    HRESULT set(const QString& name, const QVariant& value); // an invalid value removes it

private:
    pugi::xml_node item(int number) const;

    _Presentation& m_presentation;
};
