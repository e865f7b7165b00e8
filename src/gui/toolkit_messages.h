#pragma once

// The messages of the toolkit's own controls: who sends them to whom, and what their values are.
// Codes from 0x40000000 on are the application's.
enum ToolkitMessage {
    // An edit field to its parent: Enter was pressed. P3 the field.
    MessageEnter = 2000,
    // A menu to its target: closed without a choice. P1 0, P2 and P4 the menu's user values, P3 the
    // modifiers.
    MessageMenuClosed = 2001,

    // An arrow button to its scroll bar or tab list, which repeats it while the button is held.
    // P1 the button's state, P3 the button.
    MessageScrollUp = 4000,
    MessageScrollDown = 4001,
    MessageScrollLeft = 4002,
    MessageScrollRight = 4003,
    // A scroll bar to its target: show it from element P1 on.
    MessageShowFromRow = 4004,
    MessageShowFromColumn = 4005,
    // A column separator to its table. P3 the separator.
    MessageSeparatorDragged = 4006,  // P1 where it is to stand in the table
    MessageSeparatorReleased = 4007, // after a drag
    // A toggle button to its parent: released. P4 the button.
    MessageToggleReleased = 4008,

    // A drag bar to the parent of the window that it moved. P3 the window.
    MessageWindowMoved = 5000,
    // Destroy to the parent. P3 the child, which is no longer among its children.
    MessageChildDestroyed = 5001,
    // A text box to its parent, with the line as P4 and the box as P3 unless it says otherwise.
    MessageLineRightPressed = 5002,  // P1, P2 the place in the box
    MessageLineDoubleClicked = 5003, // P1, P2 the place in the box
    MessageLinePressed = 5004,       // P1 the line's Data
    MessageLineSelectedByKey = 5005, // P1, P2 its Data and Data2, P3 the line, P4 the anchor
    MessageLineEntered = 5006,       // P1, P2 its Data and Data2, P3 the parent
    MessagePointerMovedInBox = 5007, // to itself: P1, P2 the pointer, P3 the line, P4 the box
    // To itself, and from there to its parent: P1, P2 the place in the box, P4 the mouse owner.
    // Also a drag container to the view under its cards, which answers true when it takes the drop:
    // P1, P2 the lead card's corner on the screen, P3 the lead card, P4 the container.
    MessagePointerReleasedInBox = 5008,
    MessageNoLinePressed = 5015, // which clears the selection; P4 null
    // A button to its parent: clicked with the right button. P3 the button.
    MessageButtonRightClicked = 5014,

    // A number gadget to its parent: the number has changed. P1 the arrow's state, P3 the arrow.
    MessageNumberChanged = 6000,
    // A gadget through its drag bar to the window. P3 the window.
    MessageCloseWindow = 6001,
    MessageMinimiseWindow = 6002,
    // A slide bar to its target. P1 the new value.
    MessageSlideMoved = 6003,
    // A drag bar to its window's parent's parent: a drag has ended.
    MessageDragEnded = 6004,
    // A text box to its parent. P3 the link's text, a std::string.
    MessageLinkClicked = 6062,
    // An edit field to its parent: clicked with the right button. P1, P2 the place in the field.
    MessageFieldRightClicked = 6063,
    // To a text box.
    MessageLineUp = 6064,
    MessageLineDown = 6065,
    // The button of a framed text window to it. P1 the button's state, P3 the button.
    MessageTextWindowOkay = 6066,

    // A menu to its target, a drop-down box to its parent: a line was chosen. P1 its value; the
    // rest
    // as with MessageMenuClosed, but from a drop-down box P4 is the box.
    MessageMenuChosen = 60000,
};
