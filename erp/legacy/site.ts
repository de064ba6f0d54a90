import type { Documents } from '../framework/documents.ts';

/** The web site of the company behind the app: what its about and feedback pages lead to. */

const page = (title: string, paragraphs: string[]) => `<!doctype html>
<html lang="zh-CN">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <title>${title}</title>
    <style>
      body { max-width: 640px; margin: 0 auto; padding: 20px; color: #1d2433; font: 16px/1.8 sans-serif }
      h1 { font-size: 22px }
    </style>
  </head>
  <body>
    <h1>${title}</h1>
    ${paragraphs.map((text) => `<p>${text}</p>`).join('\n    ')}
  </body>
</html>`;

export const documents: Documents = {
  'site/agreement.html': () =>
    page('用户服务协议', [
      '本应用供企业员工处理本单位的业务。账号由所在单位的管理员开通，请妥善保管，不要转借他人。',
      '单据和数据归所在单位所有。请按单位的规定查看、填写和导出。',
    ]),
  'site/privacy.html': () =>
    page('隐私保护政策', [
      '应用只在您使用相应功能时，才请求相机、相册、位置和通讯录的权限。',
      '您填写的内容只发送到所在单位的服务器，不会提供给第三方。',
      '您可以随时在手机的设置中收回权限。',
    ]),
  'site/product/quorvel_advice_cus.asp': (query) =>
    query.get('hope')
      ? '<p><b>提交成功</b></p><p>感谢您的建议，我们会尽快与您联系。</p>'
      : '<p><b>提交成功</b></p><p>我们会尽快与您联系。</p>',
};

export const english = { 用户服务协议: 'Terms of service', 隐私保护政策: 'Privacy policy' };
