/** Whether the page runs on an iPhone, iPad or iPod. */
export const isAppleDevice = () => /\(i[^;]+;( U;)? CPU.+Mac OS X/.test(navigator.userAgent);
