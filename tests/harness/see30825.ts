// usage: see <open> <vendor> <steps...>; step "tap:文字" | "shot:name" | "fill:label=value" | "scan:code" | "wait:ms" | "back"
import { chromium } from 'playwright-core';
import { startServer } from '../../host/server.ts';
import { Phone } from './phone.ts';
const server = await startServer({ port: 0 });
const browser = await chromium.launch({ executablePath: '/usr/bin/chromium' });
const context = await browser.newContext({ viewport: { width: 1100, height: 900 }, hasTouch: true, reducedMotion: 'reduce' });
context.setDefaultTimeout(4000);
const page = await context.newPage();
page.on('console', m => m.type() === 'error' && console.log('console', m.text().slice(0, 300)));
const phone = new Phone(page, server.url);
const [open, vendor, ...steps] = process.argv.slice(2);
await phone.start({ ...(open && { open }), ...(vendor && { vendor: vendor as 'alps' }) });
await page.waitForTimeout(1200);
const shots: Buffer[] = [];
try {
for (const step of steps) {
  const [kind, rest = ''] = step.split(/:(.*)/s);
  if (kind === 'tap') await phone.tap(rest);
  if (kind === 'label') await phone.tap(phone.page.getByLabel(rest).first());
  if (kind === 'host') await page.getByText(rest, {exact: true}).first().click();
  if (kind === 'fill') { const [l, v] = rest.split('='); await phone.page.getByLabel(l!).first().fill(v!); await phone.page.getByLabel(l!).first().press('Enter'); }
  if (kind === 'scan') await phone.scan(rest);
  if (kind === 'back') await phone.goBack();
  if (kind === 'wait') await page.waitForTimeout(Number(rest));
  else await page.waitForTimeout(700);
  if (kind === 'shot') shots.push(await page.locator('.display').screenshot());
}
} catch (e) { console.log(String(e).slice(0, 1500)); }
shots.push(await page.locator('.display').screenshot());
const sheet = await browser.newPage({ viewport: { width: shots.length * 400, height: 850 } });
await sheet.setContent('<body style="margin:0;display:flex;gap:10px;background:#888">' + shots.map((b) => `<img src="data:image/png;base64,${b.toString('base64')}">`).join(''));
await sheet.screenshot({ path: process.env.OUT ?? '/tmp/flows/all.png' });
if (phone.errors.length) console.log('ERRORS', phone.errors.map(e => e.stack?.slice(0, 600)));
console.log(phone.posted.map(({ page, cmdkey, values }) => `${page} ${cmdkey ?? ''} ${Object.keys(values).join()}`.slice(0, 300)).join('\n'));
if (process.env.LOG) console.log((await phone.log()).slice(0, 12).map(l => l.slice(0, Number(process.env.LOG))).toReversed().join('\n'));
await browser.close(); await server.close();
