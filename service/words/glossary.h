// What Chinese words mean in English, and which words are like others. The build has made the lists.
#pragma once

#include <QHash>
#include <QStringList>

class Glossary
{
public:
    explicit Glossary(const QString& folder); // that of the designs

    // As a heading. A text with an unknown word comes back whole in Latin letters, as it is read; other texts as they
    // are.
    QString english(const QString& text) const;

    // The words of a text in lower case; Chinese ones in English, as far as they are known.
    QStringList wordsOf(const QString& text) const;
    QString baseOf(const QString& word) const; // "meetings": "meeting"
    // What an icon stands for, beside its name.
    QStringList topicsOf(const QString& icon) const { return m_topics.value(icon); }
    QStringList alike(const QString& word) const { return m_related.value(word).alike; }
    QStringList broader(const QString& word) const { return m_related.value(word).broader; }

private:
    struct Related {
        QStringList alike;
        QStringList broader;
    };

    int knownAt(const QString& text, int start) const; // length of the longest word there; 0 without one
    bool divide(const QString& chinese, QStringList& words) const;

    QHash<QString, QString> m_english;
    QHash<QString, Related> m_related;
    QHash<QString, QString> m_irregular;
    QHash<QString, QStringList> m_topics;
    int m_longest = 0;
};

bool hasChinese(const QString& text);
QString inLatinLetters(const QString& chinese);
