// Makes a paragraph's text ready to leave the machine. What tells its structure stays readable: numbers before it,
// punctuation, blanks, all lengths. Each other character becomes one that only says of what kind it is.
#pragma once

#include <QString>

enum class TextDataType : int { Other = 0, Month = 1, Year = 2, Url = 3 }; // of the whole paragraph

class TextInfoHelper
{
public:
    // keepThanks: words of thanks stay, so that the last slide can be told from others.
    TextInfoHelper(const QString& text, bool keepThanks);
    virtual ~TextInfoHelper() = default;

    QString desensitize(TextDataType* type); // as long as the text; call it once

protected:
    // Masks up to the end of the sentence; false at the end of the text.
    virtual bool maskSentence();

private:
    bool scanSentence();
    bool matchNumberingPrefix();
    bool matchNumberingWord();
    bool skipNumber();
    void skipLeadIn();
    int lengthOfThanks() const;
    int lengthOfPart() const;

    ushort at(int position) const { return position < m_text.size() ? m_text[position].unicode() : 0; }

    QString m_text;
    int m_cursor = 0;
    bool m_keepsThanks;
};

// The same without masking: only full-width letters and digits become plain ones.
class TextNotDesensitized : public TextInfoHelper
{
public:
    explicit TextNotDesensitized(const QString& text)
        : TextInfoHelper(text, false)
    {
    }

protected:
    bool maskSentence() override { return false; }
};
