// What people write about themselves on first and last pages.
#pragma once

#include <QStringList>

struct Facts {
    QStringList years;
    QStringList telephoneNumbers;
    QStringList mails;
    QStringList companies;

    bool isEmpty() const
    {
        return years.isEmpty() && telephoneNumbers.isEmpty() && mails.isEmpty() && companies.isEmpty();
    }
};

Facts factsIn(const QString& text); // as they are written there, each once
