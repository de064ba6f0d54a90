/** The names that the scanning scripts and the host share for the scan engine of hand-held terminals. */

/** The host's class through which a page receives Android broadcasts. */
export const receiverProxy = 'com.quorvel.host.broadcast.ReceiverProxy';

/** The broadcast that the scan engine sends for every decoded code. */
export const scanAction = 'com.se4500.onDecodeComplete';

/** The string extra of that broadcast in which the code stands. */
export const scanExtra = 'se4500';
