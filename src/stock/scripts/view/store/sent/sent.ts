/** The form on which goods are sent: the buttons in the server's formatted texts save it, as the one at its foot does. */
ui.CQVMLPage = () => window.btmToolsBtnEvent({});
