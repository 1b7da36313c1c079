// The application as a painter that stays: it reads decks from its standard input and answers what they look like.
//
// A request is a line of JSON, {"size": bytes, "width": pixels}, and the bytes of the deck.
// The answer is a line of JSON, {"width", "height", "slides": [{"bounds": [...]}]}, and for each slide width × height
// pixels of four bytes, as in QImage::Format_RGB32. "bounds" has "id", "left", "top", "width" and "height", in points,
// of what each text takes when it is laid out, and of each table with rows as high as their texts need. Texts also have
// "lines", each with its place, its "text" and the number of its "paragraph", from 0.
// A request may list "slides", counted from 0; then only these are painted.
// A request may name "faces"; then "families" tells for each the installed one that shows it.
// A deck that can't be painted is answered {"error": text}.
#pragma once

// Until the input ends or stops making sense; the exit code.
int runPainter();
