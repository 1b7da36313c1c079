// Finds the user's letters again in the diagram, which may have cut his paragraphs into headings and details and has no
// blanks or typed numbers that he had.
#pragma once

#include "host/base/result.h"
#include "host/text/textbody.h"

#include <vector>

class DiagramLetters
{
public:
    explicit DiagramLetters(const std::vector<text::TextBody*>& diagram);

    // Links, raised, struck and stressed letters of a text. E_FAIL when a link finds no place.
    HRESULT takeMarks(const text::TextBody& source);

private:
    struct Place {
        text::TextBody* body = nullptr; // null where the diagram doesn't have the letter
        int position = 0;
    };
    struct Paragraph {
        text::TextBody* body = nullptr; // null for the user's own
        QString letters;
        std::vector<int> positions; // of each in the body
        bool isUsed = false;

        bool isBetweenWords(int letter) const;
    };

    static Paragraph read(const text::TextBody& body, const text::TextSpan& span);
    std::vector<Place> placesOf(const text::TextBody& source);
    Paragraph* findAt(const Paragraph& text, int at);

    std::vector<Paragraph> m_paragraphs;
};
