// Whole decks in other arrangements, looks, colours and fonts. Each change starts from the deck as it was uploaded.
#pragma once

#include "service/decks/deckstudio.h"
#include "service/store/uploads.h"

class ColorCatalogue;
class FontGroups;
class Themes;

class Decks
{
public:
    // What can be chosen from. It outlives this.
    struct Choices {
        const Designs& designs;
        const Themes& themes;
        const ColorCatalogue& colors;
        const FontGroups& fonts;
    };

    Decks(const Choices& choices, Uploads& uploads, Painters& painters);

    void addRoutes(Routes& routes);

private:
    HttpReply options(const HttpRequest& request);
    HttpReply slideOptions(const HttpRequest& request, const DeckOrder& order, const SlideFile& deck) const;
    HttpReply apply(const HttpRequest& request);
    QString keepPicture(const HttpRequest& request, const QString& key, int slide, const QImage& picture);

    const Choices m_choices;
    Uploads& m_uploads;
    Painters& m_painters;
    DeckStudio m_studio;
};
