// One address serves several pages; the part behind "#" says which.

const pages = { DESIGN_COLOR: "colors", "/generate/": "generate", FONT: "fonts", "/customfont": "customfont" };
const part = Object.keys(pages).find(name => location.hash.includes(name));

if (part)
    document.body.replaceChildren();
import(`./${pages[part] ?? "themes"}.js`);
