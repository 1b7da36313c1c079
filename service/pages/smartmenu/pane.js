// The designs for the current slide: pictures to choose from, a click applies one, "Undo" takes it back.

import { call, callLater, log, on, post, show, start } from "../common/page.js";

const texts = {
    en: {
        title: "Designs",
        undo: "Undo",
        refresh: "Refresh",
        retry: "Try again",
        loading: "Looking for designs that fit this slide…",
        emptyTitle: "No design fits this slide yet",
        emptyHint: "Designs need a title and two to six points, or a picture.",
        offlineTitle: "The designs can't be reached",
        noSlide: "The current slide could not be read.",
        failed: "This design could not be applied.",
    },
    zh: {
        title: "设计",
        undo: "撤销",
        refresh: "刷新",
        retry: "重试",
        loading: "正在为当前幻灯片寻找合适的设计…",
        emptyTitle: "暂时没有适合这张幻灯片的设计",
        emptyHint: "幻灯片需要标题和二到六个要点，或一张图片。",
        offlineTitle: "无法获取设计",
        noSlide: "无法读取当前幻灯片。",
        failed: "无法应用此设计。",
    },
};

const list = document.querySelector("#designs");
const undo = document.querySelector("#undo");
let words = texts.en;
let slide = ""; // where the current slide lies at the service
let page = 0; // of the offers; the next one comes when the user has scrolled to the end
let more = false;
let applying = null; // the button whose design is on its way
let round = 0; // answers to an earlier slide are dropped
let previews = Promise.resolve(); // made one after the other

function offer(design) {
    const button = document.createElement("button");
    button.className = "design";
    button.setAttribute("aria-pressed", "false");
    const picture = button.appendChild(document.createElement("img"));
    picture.src = design.thumbUrl;
    picture.alt = design.name;
    const name = button.appendChild(document.createElement("span"));
    name.className = "name";
    name.textContent = design.name;
    button.appendChild(document.createElement("span")).className = "spinner";
    button.addEventListener("click", () => apply(button, design));
    const asked = round;
    previews = previews.then(() => asked === round && preview(picture, design)).catch(error => log("preview", error.message));
    return button;
}

// The service puts the slide's own words into the design.
function compose(design) {
    const first = list.querySelector("img");
    const ratio = first?.naturalWidth ? first.naturalHeight / first.naturalWidth : 9 / 16;
    design.made ??= post("/proxy/orvik/api/service/task/applysmartlayout", {
        task: "applysmartlayout",
        data: {
            templateInfo: design,
            userSlideObjectKey: slide,
            smallThumb: { width: 360, height: Math.round(360 * ratio) },
            genFile: true,
            genThumb: true,
        },
    });
    return design.made;
}

// The design's own picture gives way to one with the user's words.
async function preview(picture, design) {
    const made = await compose(design);
    const own = new Image();
    own.src = made.small_thumb_url;
    await own.decode();
    picture.src = own.src;
}

async function loadPage() {
    const asked = round;
    more = false;
    const data = await post("/proxy/orvik/api/easy/pandov3/match/features/v2", { structObjKey: slide, page: ++page });
    if (asked !== round)
        return;
    list.append(...data.fetchResults.flatMap(result => result.group).map(offer));
    more = page * data.totalNum < data.count;
    show(list.childElementCount ? "designs" : "empty");
}

async function refresh() {
    const asked = ++round;
    show("loading");
    list.replaceChildren();
    page = 0;
    try {
        const upload = await callLater("startTypesetting");
        if (asked !== round)
            return;
        if (upload?.result !== 1)
            throw new Error(words.noSlide);
        slide = upload.slideObjKey;
        await loadPage();
    } catch (error) {
        if (asked === round)
            fail(error);
    }
}

function fail(error) {
    log("error", error.message);
    document.querySelector("#reason").textContent = error.message;
    show("offline");
}

// The application sets the finished slide in the place of the current one.
async function apply(button, design) {
    if (applying)
        return;
    applying = button;
    button.setAttribute("aria-busy", "true");
    try {
        const made = await compose(design);
        const file = await post("/proxy/quibo-beautify/beautify/v1/download/pomra_simpleeasy", { dlVoucher: made.dl_voucher });
        await call("insertOnlineSlideByUrl", {
            url: file.url,
            cat: design.cat,
            featureTypes: design.featureTypes,
            useSourceFormat: true,
        });
    } catch (error) {
        finish(false);
        fail(error);
    }
}

function finish(applied) {
    if (!applying)
        return;
    applying.removeAttribute("aria-busy");
    if (applied) {
        for (const button of list.children)
            button.setAttribute("aria-pressed", String(button === applying));
        undo.disabled = false;
    }
    applying = null;
}

list.addEventListener("scroll", () => {
    if (more && list.scrollTop + list.clientHeight > list.scrollHeight - 200)
        loadPage().catch(fail);
});
document.querySelector("#refresh").addEventListener("click", refresh);
document.querySelector("#retry").addEventListener("click", refresh);
undo.addEventListener("click", async () => {
    await call("undoApply", { step: 1 });
    undo.disabled = true;
    for (const button of list.children)
        button.setAttribute("aria-pressed", "false");
});
on("applyTemplateFinished", answer => finish(answer === true || answer?.result === true));
on("downloadTemplateFailed", () => {
    finish(false);
    fail(new Error(words.failed));
});

start(texts).then(table => {
    words = table;
    call("webLoadFinish");
    call("showView");
    refresh();
});
