#include "service/words/iconchoice.h"

#include <QJsonObject>
#include <QSet>

#include <algorithm>
#include <tuple>

namespace
{

const QString plainMark = "check-circle";

// How near a word of the text is to one of the icon's. Less is better.
enum Nearness { Same, SameBase, Alike, Broader };

struct Match {
    Nearness nearness;
    int position;     // of the word in its text
    bool isOnlyTopic; // the icon shows something that belongs to it
    int text;
    int icon;

    auto order() const { return std::tie(nearness, position, isOnlyTopic, text, icon); }
};

} // namespace

QVector<QJsonObject> chooseIcons(const QStringList& texts, const QJsonArray& icons, const Glossary& glossary)
{
    QHash<QString, QVector<std::pair<int, bool>>> byWord; // icons, and whether they only belong to it
    QJsonObject plain;
    for (int i = 0; i < icons.size(); ++i) {
        const QJsonObject icon = icons[i].toObject();
        if (icon["id"] == plainMark) {
            plain = icon;
            continue;
        }
        const QString name = icon["id"].toString();
        const QStringList names = name.split('-');
        for (const QString& word : names)
            byWord[word].append({i, false});
        for (const QString& word : glossary.topicsOf(name))
            if (!names.contains(word))
                byWord[word].append({i, true});
    }

    QVector<Match> matches;
    for (int text = 0; text < texts.size(); ++text) {
        const QStringList words = glossary.wordsOf(texts[text]);
        for (int position = 0; position < words.size(); ++position) {
            const auto add = [&](const QString& word, Nearness nearness) {
                for (const auto& [icon, isOnlyTopic] : byWord.value(word))
                    matches.append({nearness, position, isOnlyTopic, text, icon});
            };
            const QString word = words[position], base = glossary.baseOf(word);
            add(word, Same);
            add(base, SameBase);
            for (const QString& one : {word, base}) {
                for (const QString& other : glossary.alike(one))
                    add(other, Alike);
                for (const QString& other : glossary.broader(one))
                    add(other, Broader);
            }
        }
    }
    std::sort(matches.begin(), matches.end(), [](const Match& a, const Match& b) { return a.order() < b.order(); });

    QVector<QJsonObject> chosen(texts.size(), plain);
    QSet<int> served, taken;
    for (const Match& match : qAsConst(matches)) {
        if (served.contains(match.text) || taken.contains(match.icon))
            continue;
        served += match.text;
        taken += match.icon;
        chosen[match.text] = icons[match.icon].toObject();
    }
    return chosen;
}
