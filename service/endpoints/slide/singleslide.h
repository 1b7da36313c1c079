// Designs for one slide of the user's: which fit, how each would look, and the finished slide. The slide comes as an
// encrypted tree, which tells its kind and where its small copy was uploaded; words and objects are read from that
// copy.
#pragma once

#include "service/composing/studio.h"
#include "service/endpoints/recommendations.h"
#include "service/store/uploads.h"

class Themes;
struct DeckTheme;

class SingleSlide
{
public:
    SingleSlide(const Designs& designs, const Themes& themes, const Keys& keys, Uploads& uploads, Studio& studio);

    void addRoutes(Routes& routes, Recommendations& recommendations);

private:
    struct UserSlide {
        QByteArray file;
        QString kind; // "title", "contents", "sectionTitle", "text", "endPage"
    };
    struct Wanted {
        int design = 0; // or a theme's number
        bool inDecksLook = false;
    };
    struct Made {
        QString file; // key of the object; empty when the slide doesn't fit the design
        QStringList fonts;
    };
    using Done = std::function<void(const Made&)>;

    std::optional<UserSlide> slideOf(const QJsonValue& wrappedKey, const QJsonValue& sealed) const;
    // Groups, the best first: a later one counts only where nothing of those before fits.
    using Offers = QVector<QVector<const Design*>>;
    Offers designsFor(const UserSlide& slide, const QJsonObject& body) const;
    const Design* variantOf(const Design* design, const UserSlide& slide) const;
    QVector<const Design*> arrangementsFor(const UserSlide& slide, const QString& look) const;
    void make(UserSlide slide, const Wanted& wanted, const Done& done);
    void makeInTheme(UserSlide slide, const DeckTheme& theme, const Done& end);
    // With the first of the designs that takes it.
    void compose(const UserSlide& slide, QVector<const Design*> designs, const Done& end);
    void findFitting(const UserSlide& slide, Offers offers, int limit,
                     const std::function<void(const QVector<const Design*>&)>& done);
    QJsonArray fontFiles(const HttpRequest& request, const QStringList& names) const;

    HttpReply recommend(const HttpRequest& request);
    HttpReply preview(const HttpRequest& request);
    HttpReply download(const HttpRequest& request);
    HttpReply downloadWithToken(const HttpRequest& request);

    const Designs& m_designs;
    const Themes& m_themes;
    const Keys& m_keys;
    Uploads& m_uploads;
    Studio& m_studio;
    // What is shown, taken and recommended is made once.
    QCache<QByteArray, Made> m_made{500};
    QHash<QByteArray, QVector<Done>> m_underWay;
};
