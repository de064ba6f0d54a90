/** Scanned texts in GB2312, which scanners deliver with every byte as one character. */
import axios from 'axios';

declare global {
  interface Window {
    /** Hands the readable form of a scanned text to `callback`, with the server's help where needed. */
    GB2312ToUtf8(text: string, callback: (text: string) => void): void;
  }
}

/** Anything but ideographs, letters, digits and the signs of addresses and codes. */
const garbled = /[^A-Za-z0-9"?,:=./\\&|\u2E80-\uFFFF]/;

export function GB2312ToUtf8(scanned: string, callback: (text: string) => void): void {
  const text = scanned.replace(/^\uFEFF/, '');
  if (!garbled.test(text)) {
    callback(text);
    return;
  }
  void reencode(text).then(callback);
}

/** Asks the server for the readable text; the text itself when there is no answer. */
async function reencode(text: string): Promise<string> {
  // The page reads "%uXXXX" for what isn't a byte, as only `escape` writes it.
  const data = escape(text).replace(/\+/g, '%2B');
  try {
    const answer = await axios.post<string>(
      `${info.hosturl}/mobilephone/encode.asp`,
      `data=${data}&entype=gb2312`,
      {
        headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
        responseType: 'text',
      },
    );
    return (answer.status === 200 && answer.data) || text;
  } catch {
    return text;
  }
}
