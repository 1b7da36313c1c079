<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>smart animation</source>
        <comment>ZenPando_SmartAnimation</comment>
        <translation>智能动画</translation>
    </message>
    <message>
        <source>remove smart animation</source>
        <comment>ZenPando_RemoveSmartAnimation</comment>
        <translation>删除动画</translation>
    </message>
</context>
<context>
    <name>KSmartAnimationDataService</name>
    <message>
        <source>The animation can't be applied here. Your slide is as it was.</source>
        <translation>无法在此应用该动画，幻灯片保持原样。</translation>
    </message>
    <message>
        <source>There is too little room for this animation. Your slide is as it was.</source>
        <translation>空间不足，无法应用该动画，幻灯片保持原样。</translation>
    </message>
    <message>
        <source>You need to play slides to see the effect</source>
        <translation>此动画需在放映时单击对象查看效果。</translation>
    </message>
    <message>
        <source>The current number has exceeded the maximum animation time of 999s,Please modify it</source>
        <translation>当前数字已超过 999 秒的最长动画时间，请修改数字。</translation>
    </message>
    <message>
        <source>delete current selected shape's animation?</source>
        <translation>要删除所选对象的动画吗？</translation>
    </message>
    <message>
        <source>delete seleted slide's animation?</source>
        <translation>要删除所选幻灯片的全部动画吗？</translation>
    </message>
    <message>
        <source>had deleted animations</source>
        <translation>已删除动画</translation>
    </message>
</context>
<context>
    <name>KxPandoSmartAnimationTips</name>
    <message>
        <source>smart animation more and more</source>
        <translation>一键为列表、图片和数字添加动画</translation>
    </message>
</context>
<context>
    <name>KxPandoDeleteAnimationRibbonTips</name>
    <message>
        <source>There are actually three ways to delete animation,</source>
        <translation>删除动画共有三种方法。</translation>
    </message>
    <message>
        <source>click to see</source>
        <translation>点击查看</translation>
    </message>
</context>
<context>
    <name>pando_pandouil</name>
    <message>
        <source>Delete Animation</source>
        <translation>删除动画</translation>
    </message>
    <message>
        <source>Smart Animation</source>
        <translation>智能动画</translation>
    </message>
</context>
</TS>
