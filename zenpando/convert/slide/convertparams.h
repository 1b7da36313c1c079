// What is asked of a slide's conversion, and what can go wrong with it.
#pragma once

#include <QFlags>
#include <QJsonValue>
#include <QMetaType>

#include <stdexcept>

class _Presentation;
class _Slide;

namespace slide_convert
{

enum Error : quint32 {
    InputUnreachable = 2, // no presentation or no slide
    CompressFailed = 4,   // the slide can't be copied or marked
    RecognizeFailed = 8,
    UploadFailed = 16 // the copy can't be saved or uploaded
};
Q_DECLARE_FLAGS(ErrorCode, Error) // empty: none
Q_DECLARE_OPERATORS_FOR_FLAGS(ErrorCode)

// The one way in which the steps of a conversion report a failure.
class ConvertException : public std::logic_error
{
public:
    ConvertException(const char* text, ErrorCode code)
        : std::logic_error(text)
        , code(code)
    {
    }
    ErrorCode code;
};

struct ConvertParams {
    bool sourceFlag = false; // asked for the whole document, not for one slide
    _Presentation* presentation = nullptr;
    int slideIndex = 0; // from 1
    QJsonValue data;    // what a classifier has said of the slide; with it none is asked
};

_Slide& slideOf(const ConvertParams& params); // throws InputUnreachable

} // namespace slide_convert
Q_DECLARE_METATYPE(slide_convert::ErrorCode)
