// The animations for a cover, a section, an end or a diagram, as tiles. The one in use is marked; a click applies.

import { call, on, post } from "../common/page.js";
import { motionTile, plainTile } from "../common/motion.js";
import { element, mark } from "../common/parts.js";

export const animationTexts = {
    en: {
        none: "None",
        applying: "Animating…",
        animated: "Done. Here it plays once; in the slide show it comes by itself or with your clicks.",
        cleaned: "The animation is off.",
        notAnimated: "This animation didn't work here. Your slide is as it was.",
        noAnimations: "There are no animations for this slide yet.",
    },
    zh: {
        none: "无",
        applying: "正在添加动画…",
        animated: "已完成。此处播放一次；放映时会自动或单击播放。",
        cleaned: "动画已删除。",
        notAnimated: "无法在此应用该动画，幻灯片保持原样。",
        noAnimations: "暂无适合此幻灯片的动画。",
    },
};

let refresh = null;
export const refreshAnimations = () => refresh?.(); // after a step of the user's

let finish = null; // of the animation that is being fetched
on("onApplyAnimate", answer => finish?.(answer));

// Answers an element for the page. `filter`: what the slide lacks.
export async function animationTiles(frame, modelType, filter = {}) {
    const { animations } = await post("/beautify/scene/v1/animations", { modelType, extFilter: filter });
    const list = element("div", { className: "tiles" });
    list.setAttribute("role", "listbox");
    const language = document.documentElement.lang === "zh" ? "zh" : "en";

    const markUsed = async () => {
        const { animate_type: used = -1, is_animated: isAnimated } = (await call("getAnimateType")) ?? {};
        const place = animations.findIndex(animation => animation.id === used);
        mark(list, place < 0 && isAnimated ? null : list.children[1 + place]); // it may have one from elsewhere
        return used;
    };
    const run = async (text, work) => {
        if (frame.busy)
            return;
        frame.setBusy(true);
        frame.say(frame.words.applying);
        const ok = await work();
        frame.setBusy(false);
        frame.say(ok ? text : frame.words.notAnimated, !ok);
        markUsed();
    };

    const apply = async animation => {
        const { id, url, key, md5 } = animation;
        const answer = new Promise(resolve => (finish = resolve));
        const begun = await call("applyAnimate", { id, url, key, md5 });
        if (!begun?.is_ok)
            return false;
        // A file that is already here was applied in the call. Else the end is told later.
        return (await markUsed()) === id || (await answer).is_ok;
    };

    const none = plainTile(frame.words.none);
    none.onclick = () => run(frame.words.cleaned, async () => (await call("cleanAnimate"))?.is_ok);
    list.append(none, ...animations.map(animation => {
        const made = motionTile({ ...animation, name: animation.names[language] });
        made.dataset.id = animation.id;
        made.onclick = () => run(frame.words.animated, () => apply(animation));
        return made;
    }));
    await markUsed();
    refresh = () => frame.busy || markUsed();
    return animations.length ? list : element("p", {}, frame.words.noAnimations);
}
