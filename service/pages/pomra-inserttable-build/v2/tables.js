// Designed tables below the grid for plain ones. Resting on a tile shows it large; a click inserts it into the slide.

import { call, on, post, show, start } from "/beautifypando/common/page.js";
import { addStates, mark, onEscape, showProgress, tile } from "/beautifypando/common/parts.js";

const texts = {
    en: {
        title: "Designed tables",
        inserting: "Inserting the table…",
        notFetched: "The table could not be fetched. Click it to try again.",
        notInserted: "The table could not be inserted. Your slide is as it was.",
    },
    zh: {
        title: "精美表格",
        inserting: "正在插入表格…",
        notFetched: "无法获取该表格，请单击重试。",
        notInserted: "无法插入表格，幻灯片保持原样。",
    },
};
const restingTime = 400; // ms

const find = id => document.getElementById(id);
const list = find("tables");

let words = texts.en;
let hasList = false;
let isBusy = false;
let resting = 0;

function say(text, isProblem = false) {
    find("message").hidden = !text;
    find("message").textContent = text;
    find("message").classList.toggle("problem", isProblem);
}

function setBusy(on, text = "", isProblem = false) {
    isBusy = on;
    list.setAttribute("aria-busy", String(on));
    showProgress(find("progress"), on ? undefined : null);
    say(text, isProblem);
}

function leave() {
    clearTimeout(resting);
    call("hidePreview");
}

function rest(unit) {
    clearTimeout(resting);
    resting = setTimeout(async () => {
        if ((await call("canPreview"))?.result === "true")
            call("showPreview", { id: unit.id, url: unit.thumbUrl });
    }, restingTime);
}

async function insert(made, unit) {
    if (isBusy)
        return;
    leave();
    mark(list, made);
    setBusy(true, words.inserting);
    const answer = await call("downloadTableUnit", { mb_url: unit.mb_url, md5: unit.md5, key: unit.key });
    if (!answer?.is_ok)
        setBusy(false, words.notInserted, true);
}

function tileOf(unit) {
    const made = tile({ picture: unit.thumbUrl, name: unit.name });
    made.dataset.id = unit.id;
    made.onpointerenter = () => rest(unit);
    made.onpointerleave = leave;
    made.onclick = () => insert(made, unit);
    return made;
}

async function fetchList() {
    show("loading");
    try {
        const wide = String(await call("getPreferTemplateScreenType")) !== "1";
        const language = document.documentElement.lang;
        const units = await post("/beautify/table/v1/units", { screen: wide ? "16:9" : "4:3", language }, 15000);
        list.replaceChildren(...units.map(tileOf));
        hasList = true;
        show("tables");
    } catch (error) {
        show(error instanceof TypeError ? "offline" : "failed");
    }
}

on("updateDownloadPercent", answer => isBusy && showProgress(find("progress"), Number(answer?.result ?? answer)));
on("downloadTemplateFailed", () => setBusy(false, words.notFetched, true));
on("downloadFailedWithMessage", answer => answer?.result !== "ok" && setBusy(false, words.notFetched, true));
on("applyTemplateFinished", answer => {
    const ok = String(answer?.is_ok ?? answer?.result) === "true";
    setBusy(false, ok ? "" : words.notInserted, !ok);
});

addStates(list, fetchList);
start(texts).then(async table => {
    words = table;
    on("notifyDisplay", () => {
        setBusy(false); // a page that was hidden heard nothing of the end
        mark(list, null);
        if (!hasList)
            fetchList();
    });
    on("notifyHidden", leave);
    onEscape(() => call("closeWindow"));
    await fetchList();
    call("webLoadFinish");
    call("showView");
});
