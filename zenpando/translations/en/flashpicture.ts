<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>change flash picture</source>
        <comment>ZenPando_ChangeFlashPicture</comment>
        <translation>Move Picture in Carousel</translation>
    </message>
    <message>
        <source>change flash mode</source>
        <comment>ZenPando_ChangeFlashMode</comment>
        <translation>Change How Pictures Switch</translation>
    </message>
    <message>
        <source>change flash time</source>
        <comment>ZenPando_ChangeFlashTime</comment>
        <translation>Change Rounds of Carousel</translation>
    </message>
    <message>
        <source>other flash picture</source>
        <comment>ZenPando_OtherFlashPicture</comment>
        <translation>Change Carousel</translation>
    </message>
</context>
<context>
    <name>pando_pandouil</name>
    <message>
        <source>Add Flash Picture</source>
        <comment>PndAddFlashPicture</comment>
        <translation>Add Picture to Carousel</translation>
    </message>
    <message>
        <source>Delete Flash Picture</source>
        <comment>PndDeleteFlashPicture</comment>
        <translation>Remove Picture from Carousel</translation>
    </message>
    <message>
        <source>Switching Speed</source>
        <comment>PndSwitchingSpeed</comment>
        <translation>Change Pace of Carousel</translation>
    </message>
    <message>
        <source>Set Multipicture Rotation</source>
        <comment>PndSetMultiPictureRotation</comment>
        <translation>Picture Carousel</translation>
    </message>
</context>
<context>
    <name>KxPandoFlashPictureTips</name>
    <message>
        <source>flash picture one key beautify</source>
        <translation>Many pictures? Let them take turns.</translation>
    </message>
</context>
<context>
    <name>KxFlashPictureJsApi</name>
    <message>
        <source>animated after application</source>
        <translation>It moves once you have chosen it</translation>
    </message>
</context>
</TS>
