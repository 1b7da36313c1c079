// Two pages: "#/mulpicanim/popup" in the drop-down makes a carousel of the slide's pictures, "#/mulpicanim/edit" in a
// window changes the one on the slide.

import { openPage } from "/beautifypando/scene/frame.js";

const form = location.hash.endsWith("/edit") ? "edit" : "popup";
document.body.classList.add(form);
import(`./${form}.js`).then(page => openPage(page));
