<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>AITextToSmartArtFunc</name>
    <message>
        <source>Converted to side-by-side diagram for you</source>
        <translation>Here it is side by side</translation>
    </message>
    <message>
        <source>parallel</source>
        <translation>side by side</translation>
    </message>
    <message>
        <source>Converted to a step-by-step diagram for you</source>
        <translation>Here it is in steps</translation>
    </message>
    <message>
        <source>step</source>
        <translation>steps</translation>
    </message>
    <message>
        <source>Converted to a circular structure diagram for you</source>
        <translation>Here it is as a cycle</translation>
    </message>
    <message>
        <source>circulation</source>
        <translation>cycle</translation>
    </message>
    <message>
        <source>Has been converted to a pyramid structure diagram for you</source>
        <translation>Here it is as a pyramid</translation>
    </message>
    <message>
        <source>pyramid</source>
        <translation>pyramid</translation>
    </message>
    <message>
        <source>It has been converted into a total score structure diagram for you</source>
        <translation>Here it is as a centre with its parts</translation>
    </message>
    <message>
        <source>distribution</source>
        <translation>centre and parts</translation>
    </message>
    <message>
        <source>Converted to a contrast structure diagram for you</source>
        <translation>Here it is as a contrast</translation>
    </message>
    <message>
        <source>Converted to a hierarchy diagram for you</source>
        <translation>Here it is as a hierarchy</translation>
    </message>
    <message>
        <source>hierarchy</source>
        <translation>hierarchy</translation>
    </message>
    <message>
        <source>The following are more recommended icon types, you can choose by yourself:</source>
        <translation>You can also choose another one:</translation>
    </message>
    <message>
        <source>Network exception, </source>
        <translation>The service can't be reached. Check your connection, then try again.</translation>
    </message>
    <message>
        <source>There is currently no selection, please select the text box first.</source>
        <translation>Nothing is selected. Select a text first.</translation>
    </message>
    <message>
        <source>Conversion failed, text not recognized.</source>
        <translation>No points were found in this text.</translation>
    </message>
    <message>
        <source>Network exception, download failed, </source>
        <translation>The diagram didn't arrive. Check your connection, then try again.</translation>
    </message>
    <message>
        <source>Parsing data failed, </source>
        <translation>The service's answer can't be read. Try again.</translation>
    </message>
    <message>
        <source>Failed to apply data, </source>
        <translation>The diagram couldn't be put on the slide. Your text is as it was.</translation>
    </message>
    <message>
        <source>Selection is not recognized, currently only single text boxes can be transformed.</source>
        <translation>Only a single text can become a hierarchy. Select one text.</translation>
    </message>
    <message>
        <source>sorry, not conform to the requirements of the current content, conversion failure.</source>
        <translation>No diagram has room for this text.</translation>
    </message>
    <message>
        <source>Failed to obtain document data or you have operated the software function area</source>
        <translation>The text isn't there any more. Select it and ask again.</translation>
    </message>
    <message>
        <source>Replacement failed</source>
        <translation>That didn't work</translation>
    </message>
</context>
<context>
    <name>TextToSmartArtFunc</name>
    <message>
        <source>Converted to icon for you.</source>
        <translation>Here is your text as a diagram.</translation>
    </message>
    <message>
        <source>The following are more recommended icon types, you can choose by yourself:</source>
        <translation>You can also choose another one:</translation>
    </message>
</context>
</TS>
