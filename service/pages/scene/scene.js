// The window of scene pages. Its address names the page: #/null, #/sectionTitle, #/timeline ... Each is a module here.

import { openPage } from "./frame.js";

const modules = {
    null: "./matching.js",
    sectionTitle: "./pageanimation.js",
    endPage: "./pageanimation.js",
    normal: "./diagram.js",
    stripeEnum: "./stripe.js",
    timeline: "./timeline.js",
    numdgm: "./numbers.js",
    smartTable: "./table.js",
    preview: "./preview.js",
};

const key = location.hash.replace(/^#\//, "").split(/[/?]/)[0];
import(modules[key] ?? modules.null).then(page => openPage(page, key));
