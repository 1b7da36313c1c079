// The page of each route.

const pages = { "#/popup": "./dialog.js", "#/shortcut/turn-smartgraphic": "./gallery.js" };
const page = pages[location.hash];
if (page)
    document.body.replaceChildren();
import(page ?? "./diagrams.js");
