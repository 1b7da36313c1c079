// The pane beside the slide: one column of designs, which follows the user from slide to slide.

import { call, callLater, log, post, show } from "/beautifypando/common/page.js";
import { addStates, element, mark, onEscape, showProgress } from "/beautifypando/common/parts.js";
import { SlideDesigns } from "./slidedesigns.js";

const previewDelay = 120; // a pointer that only passes over a design shows nothing
const keepsOffers = !location.pathname.startsWith("/single/"); // after an apply the designs for the user's slide stay

const find = id => document.getElementById(id);

export function build(body) {
    const title = element("span");
    title.dataset.text = "keepLook";
    const cancel = element("button", { id: "cancel", hidden: true });
    cancel.dataset.text = "cancel";
    body.append(
        element("header", {},
            element("label", { id: "look" }, element("input", { id: "keepLook", type: "checkbox" }), title),
            element("div", { id: "cards" }),
        ),
        element("main", { id: "designs", className: "content tiles", hidden: true }),
        element("div", { id: "progress", className: "progress", hidden: true }),
        element("footer", { hidden: true }, element("p", { id: "message" }), cancel),
    );
    find("message").setAttribute("role", "status");
    addStates(find("designs"), () => retry());
    const blank = element("section", { id: "blank", className: "state", hidden: true },
        element("strong"), element("span"), element("button", { onclick: () => call("popupNewSlideWidget") }));
    ["blankTitle", "blankHint", "newSlides"].forEach((key, i) => (blank.children[i].dataset.text = key));
    find("designs").before(blank);
}

let retry = () => {};

export function run(words) {
    const list = find("designs");
    let applying = null; // { tile, isSent }
    let previewTimer = 0;
    let hasPreview = false;

    const say = (text, isProblem = false) => {
        find("message").textContent = text;
        find("message").classList.toggle("problem", isProblem);
        document.querySelector("footer").hidden = !text;
    };

    const keepsLook = () => find("keepLook").checked;

    const designs = new SlideDesigns(list, {
        label: words.design,
        async pictures(ids, slide) {
            const answer = await post("/beautify/single/v1/preview", {
                position: "single_slide_beautify",
                template_sids: ids,
                encrypted_slide: slide.secret,
                encrypted_aes_key: slide.key,
                follow_user_layout: keepsLook(),
            });
            return answer.items;
        },
        choose: apply,
        point(picture) {
            clearTimeout(previewTimer);
            if (picture && !applying)
                previewTimer = setTimeout(() => {
                    hasPreview = true;
                    callLater("previewWithPic", { picFileUrl: picture });
                }, previewDelay);
            else if (hasPreview)
                call("cancelPreview");
            hasPreview = false;
        },
        onState(name) {
            show(name);
            find("look").hidden = name !== "designs";
        },
        onSlide(slide) {
            end();
            say("");
            find("keepLook").checked = slide.kind === "text";
            showCards();
        },
    });
    retry = () => designs.retry();

    function showBusy(tile, isBusy) {
        list.setAttribute("aria-busy", isBusy);
        tile.classList.toggle("applying", isBusy);
        showProgress(find("progress"), isBusy ? undefined : null);
        find("cancel").hidden = !isBusy;
        find("keepLook").disabled = isBusy;
    }

    function end() {
        if (applying)
            showBusy(applying.tile, false);
        applying = null;
    }

    async function apply(item, tile) {
        if (applying)
            return;
        call("cancelPreview");
        const mine = (applying = { tile, isSent: false });
        showBusy(tile, true);
        say(words.applying);
        const followsUser = keepsLook();
        try {
            const { slide } = designs;
            const file = await post("/download/beautify/v2/single_ppt/3", {
                beauty_business: {
                    gen_thumb: false,
                    gen_file: true,
                    encrypted_slide: slide.secret,
                    encrypted_aes_key: slide.key,
                    template_sid: item.id,
                    follow_user_layout: followsUser,
                    set_user_pic_blank: true,
                },
            });
            if (applying !== mine)
                return;
            if (!file.file_url)
                throw new Error("the design doesn't fit");
            mine.isSent = true;
            const design = { docFileUrl: file.file_url, fontInfos: file.rely_file_list, follow_user_layout: followsUser };
            const answer = keepsOffers
                ? await callLater("beautifySlideWithTheme", { beautifySingle: design })
                : await callLater("applyWithDoc", design);
            if (applying !== mine)
                return;
            end();
            if (answer.result.errorCode !== 0)
                return say(words.notApplied, true);
            mark(list, tile);
            say(words.applied);
        } catch (error) {
            log("apply", error.message);
            if (applying !== mine)
                return;
            end();
            say(error instanceof TypeError ? words.notArrived : words.notApplied, true);
        }
    }

    function cancel() {
        if (applying?.isSent)
            call("cancelApply");
        end();
        say("");
    }

    // Features for single objects of the slide that the application has a pane for.
    async function showCards() {
        const kinds = ["Picture", "SmartDiagram", "Table", "Chart", "WordArt", "TextBox"];
        const [supported, info] = await Promise.all([call("getFunctionSupport"), call("getObjectBeautifyCardInfo")]);
        const shown = supported?.includes("ObjectBeautifyCard") ? info.existShapeList : [];
        const cards = shown.filter(kind => supported.includes(kinds[kind])).map(kind => {
            const card = element("button", {}, words.objects[kinds[kind]]);
            card.addEventListener("click", async () => {
                const { is_ok: isOpen } = await call("turnToPomraFeaturePage", { featureType: kind });
                say(isOpen ? "" : words.notOpened, !isOpen);
            });
            return card;
        });
        find("cards").replaceChildren(...cards);
    }

    find("keepLook").addEventListener("change", () => designs.showAnew());
    find("cancel").addEventListener("click", cancel);
    onEscape(() => applying && cancel());
    designs.listen();
    call("webLoadFinish");
    call("showView");
    call("onScriptReady");
}
