<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>smart animation</source>
        <comment>ZenPando_SmartAnimation</comment>
        <translation>Smart Animation</translation>
    </message>
    <message>
        <source>remove smart animation</source>
        <comment>ZenPando_RemoveSmartAnimation</comment>
        <translation>Delete Animation</translation>
    </message>
</context>
<context>
    <name>KSmartAnimationDataService</name>
    <message>
        <source>You need to play slides to see the effect</source>
        <translation>Start the slide show to see this animation: it answers to clicks on the shapes.</translation>
    </message>
    <message>
        <source>The current number has exceeded the maximum animation time of 999s,Please modify it</source>
        <translation>Counting to this number takes more than 999 seconds. Choose a smaller number.</translation>
    </message>
    <message>
        <source>delete current selected shape's animation?</source>
        <translation>Delete the animations of the selected shapes?</translation>
    </message>
    <message>
        <source>delete seleted slide's animation?</source>
        <translation>Delete all animations of the selected slides?</translation>
    </message>
    <message>
        <source>had deleted animations</source>
        <translation>Animations deleted</translation>
    </message>
</context>
<context>
    <name>KxPandoSmartAnimationTips</name>
    <message>
        <source>smart animation more and more</source>
        <translation>Animate texts and pictures with a click</translation>
    </message>
</context>
<context>
    <name>KxPandoDeleteAnimationRibbonTips</name>
    <message>
        <source>There are actually three ways to delete animation,</source>
        <translation>There are three ways to delete animations.</translation>
    </message>
    <message>
        <source>click to see</source>
        <translation>Show me</translation>
    </message>
</context>
</TS>
