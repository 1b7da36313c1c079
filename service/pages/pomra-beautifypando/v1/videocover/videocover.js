// The cover of the selected video. Two forms: "#/videocover/dropdown" below a button, "#/videocover/edit" in a window that
// follows the slide. A style shows on the slide while the pointer is on it; a click keeps it.

import { call, on, post, show, start } from "/beautifypando/common/page.js";
import { addStates, element, mark, onEscape } from "/beautifypando/common/parts.js";
import { drawCover, loadPicture } from "./drawing.js";

const texts = {
    en: {
        title: "Video cover",
        caption: "Caption",
        size: "Size of the caption",
        tint: "Tint",
        opacity: "Strength of the tint",
        picture: "Picture…",
        pictureTip: "A picture of yours in place of the video's first one",
        reset: "Reset",
        resetTip: "The video's first picture, with a light tint",
        emptyTitle: "Select a video",
        emptyHint: "Click a video on your slide to give it a cover.",
        notAPicture: "This file can't be used as a picture.",
        notRead: "The video's first picture can't be read.",
        done: "Done. Undo takes it back.",
        styles: {
            below: "Caption below the button", headline: "Headline at the left", beside: "Caption beside the button",
            top: "Caption above", plain: "Button only", clear: "No tint", corner: "Large, in the corner", middle: "Large, in the middle",
        },
    },
    zh: {
        title: "视频封面",
        caption: "封面文字",
        size: "文字大小",
        tint: "蒙层颜色",
        opacity: "蒙层深浅",
        picture: "选择图片…",
        pictureTip: "用您的图片代替视频首帧",
        reset: "重置",
        resetTip: "恢复视频首帧和浅色蒙层",
        emptyTitle: "请选择视频",
        emptyHint: "在幻灯片上单击视频，为其添加封面。",
        notAPicture: "无法将该文件用作图片。",
        notRead: "无法读取视频首帧。",
        done: "已完成，可撤销。",
        styles: {
            below: "文字在按钮下方", headline: "左侧标题", beside: "文字在按钮旁", top: "文字在上方",
            plain: "仅播放按钮", clear: "无蒙层", corner: "角落大标题", middle: "居中大标题",
        },
    },
};

const usualTints = ["000000", "1f2a44", "0b4650", "3d1f4d", "5c1a1a", "1d4628"];
const isWindow = location.hash.endsWith("/edit");
const find = id => document.getElementById(id);

let words = texts.en;
let poster = null;
let reading = 0;
let known = { text: "", size: "", rgb: "", opacity: "" }; // as the video has them
let shown = ""; // poster and style that the tiles were drawn for

function say(text = "", isProblem = false) {
    find("message").textContent = text;
    find("message").classList.toggle("problem", isProblem);
}

function tileOf(style) {
    const canvas = element("canvas", { width: 264, height: 148 });
    const name = words.styles[style.id] ?? style.id;
    const made = element("button", { className: "tile", title: name }, element("div", { className: "picture" }, canvas));
    made.dataset.id = style.id;
    made.setAttribute("role", "option");
    made.setAttribute("aria-label", name);
    const { id, font, btn, filter } = style;
    const asked = { id, font, btn, filter };
    made.onpointerenter = () => call("previewMediaCoverStyle", asked);
    made.onpointerleave = () => call("exitPreviewMediaCoverStyle", { id });
    made.onclick = async () => {
        mark(find("styles"), made);
        await call("setMediaCoverStyle", asked);
        renew();
    };
    drawCover(canvas, poster, style, known.text || words.caption);
    return made;
}

function showTints() {
    const tints = usualTints.includes(known.rgb) ? usualTints : [known.rgb, ...usualTints.slice(0, -1)];
    find("tints").replaceChildren(...tints.map(rgb => {
        const button = element("button", { title: `#${rgb}`, onclick: () => setTint(rgb) });
        button.style.background = `#${rgb}`;
        button.setAttribute("role", "radio");
        button.setAttribute("aria-label", `${words.tint} #${rgb}`);
        button.setAttribute("aria-checked", String(rgb === known.rgb));
        return button;
    }));
}

const markStyle = id => mark(find("styles"), [...find("styles").children].find(tile => tile.dataset.id === id) ?? null);

// Only the newest reading counts: the user may select another video meanwhile.
async function renew() {
    const mine = ++reading;
    const style = await call("getMediaCoverStyleId");
    if (mine !== reading)
        return;
    if (!style) {
        shown = "";
        show("empty");
        return;
    }
    const picture = (await call(isWindow ? "getPictureAsMediaCover" : "getThumbnailPictureAsMediaCover"))?.picture.pictureContent;
    const text = (await call("getMediaCoverText"))?.content ?? "";
    const size = (await call("getFontSize"))?.fontSize ?? "18";
    const ground = (await call("getMediaCoverBg")) ?? {};
    if (mine !== reading)
        return;
    known = { text, size, rgb: (ground.rgb ?? "000000").toLowerCase(), opacity: ground.transparency ?? "" };
    for (const [id, value] of [["caption", text], ["size", size], ["opacity", Math.round(100 * (known.opacity || 0.2))]])
        if (document.activeElement !== find(id))
            find(id).value = value;
    showTints();
    const wanted = JSON.stringify([picture, text]);
    if (wanted === shown) {
        markStyle(style.id);
        return;
    }
    if (!shown)
        show("loading");
    try {
        poster = await loadPicture(picture);
        const styles = await post("/beautify/scene/v1/covers", { picture: smallPoster() }, 15000);
        const tiles = await Promise.all(styles.map(async one => ({ ...one, button: await loadPicture(one.btn?.url) })));
        if (mine !== reading)
            return;
        shown = wanted;
        find("styles").replaceChildren(...tiles.map(tileOf));
        markStyle(style.id);
        show("cover");
    } catch (error) {
        if (mine !== reading)
            return;
        shown = "";
        show(error instanceof TypeError ? "offline" : "failed");
    }
}

// What the service needs to see of it.
function smallPoster() {
    if (!poster)
        return "";
    const canvas = element("canvas", { width: 132, height: 74 });
    canvas.getContext("2d").drawImage(poster, 0, 0, 132, 74);
    return canvas.toDataURL("image/png");
}

async function change(name, values) {
    say();
    await call(name, values);
    renew();
}

const setTint = rgb => change("setMediaCoverBg", { rgb });

function setOpacity() {
    const opacity = String(find("opacity").value / 100);
    if (Number(opacity) !== Number(known.opacity || -1))
        change("setMediaCoverBg", { rgb: known.rgb, transparency: opacity });
}

function setCaption() {
    if (find("caption").value !== known.text)
        change("setMediaCoverText", { content: find("caption").value });
}

function setSize() {
    const size = Math.min(96, Math.max(8, Math.round(Number(find("size").value)) || 18));
    find("size").value = size;
    if (String(size) !== known.size)
        change("setFontSize", { fontSize: String(size) });
}

async function setPoster(slot, problem) {
    say();
    const answer = await call(slot);
    if (answer?.isOK)
        say(words.done);
    else if (!answer?.cancelled)
        say(problem, true);
    renew();
}

function beWindow() {
    document.body.classList.add("edit");
    find("close").title = words.close;
    find("close").setAttribute("aria-label", words.close);
    find("close").onclick = () => call("closeWindow");
    const head = find("head").getBoundingClientRect();
    call("setDragArea", { x: head.x, y: head.y, width: head.width - 48, height: head.height });
}

addStates(find("cover"), renew);
start(texts).then(table => {
    words = table;
    for (const id of ["caption", "size", "opacity"]) {
        find(id).title = words[id];
        find(id).setAttribute("aria-label", words[id]);
    }
    find("caption").placeholder = words.caption;
    find("tints").setAttribute("aria-label", words.tint);
    for (const id of ["picture", "reset"])
        find(id).title = words[`${id}Tip`];
    find("caption").onchange = setCaption;
    find("size").onchange = setSize;
    find("opacity").onchange = setOpacity;
    find("picture").onclick = () => setPoster("addPictureAsMediaCover", words.notAPicture);
    find("reset").onclick = () => setPoster("resetPictureAsMediaCover", words.notRead);
    if (isWindow)
        beWindow();
    onEscape(() => call("closeWindow"));
    // Closing leaves the fields, too.
    on("notifyHide", () => {
        setCaption();
        setSize();
    });
    for (const event of ["notifyDisplay", "onTransaction", "onTransactionUndo"])
        on(event, renew);
    document.documentElement.addEventListener("pointerenter", renew);
    call("getLocalMediaCoverBtnResDirPath");
    call("webLoadFinish");
    call("showView");
    renew();
});
