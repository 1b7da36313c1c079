// One page in three forms: "#/floatwin/pocket" the pane beside the slide, "#/home/…" the window, "#/assistant" the
// assistant.

import { start } from "/beautifypando/common/page.js";
import { texts } from "./texts.js";

const form = ["assistant", "home"].find(name => location.hash.startsWith(`#/${name}`)) ?? "pane";
document.body.classList.add(form);

import(`./${form}.js`).then(async ({ build, run }) => {
    build(document.body);
    run(await start(texts));
});
