<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<!-- Texts whose source is no sentence. -->
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>kpomrapicture_translate</name>
    <message>
        <source>adjust position</source>
        <comment>KPomra_AdjustPosition</comment>
        <translation>Adjust collage</translation>
    </message>
</context>
<context>
    <name>KxPlacingPicturesScreenShotToolbar</name>
    <message>
        <source>replay</source>
        <translation>Show me how</translation>
    </message>
    <message>
        <source>cancel</source>
        <translation>Cancel</translation>
    </message>
    <message>
        <source>ensure adjust</source>
        <translation>Done</translation>
    </message>
</context>
<context>
    <name>KxPlacingPicturesTeachingToolbar</name>
    <message>
        <source>drag pictures to adjust the order</source>
        <translation>Drag a picture onto another to swap them</translation>
    </message>
    <message>
        <source>drag the image border to fine-tune the layout</source>
        <translation>Drag the border between pictures to move it</translation>
    </message>
    <message>
        <source>I know the</source>
        <translation>Got it</translation>
    </message>
</context>
</TS>
