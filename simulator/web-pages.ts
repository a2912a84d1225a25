interface Text {
  zh: string;
  en: string;
}

/** A page that says what stands at its address in a real installation, in the app's colours. */
const page = ({ zh, en }: Text) => `<!doctype html>
<html lang="zh">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width" />
  <title>${zh}</title>
  <style>
    body {
      display: grid;
      place-content: center;
      min-height: 100vh;
      margin: 0;
      font: 19px/1.6 sans-serif;
      text-align: center;
      color: #b4c9e6;
      background: #071a33;
    }
    h1, p {
      margin: 0 24px 8px;
    }
    h1 {
      font-size: 28px;
      color: #f2f7ff;
    }
  </style>
  <h1></h1>
  <p>${zh}</p>
  <p lang="en">${en}</p>
  <script>
    // The app tells the site's series behind the "#", and keeps the names of all sites in a cookie of its own path.
    const series = new URLSearchParams(location.hash.split('?')[1]).get('series');
    const [, sites = ''] = /x_houses=([^;]*)/.exec(parent.document.cookie) ?? [];
    const site = decodeURIComponent(sites).split('#').find((one) => one.startsWith(series + '|'));
    document.querySelector('h1').textContent = site?.split('|')[4] ?? '';
  </script>
</html>`;

/** The web pages beside the app that the cloud's host serves, by path. */
export const WEB_PAGES: Readonly<Record<string, string>> = {
  '/pelquineditor/': page({
    zh: '在实际系统中，这里显示用网页编辑器绘制的画面。',
    en: 'In a real installation, a screen drawn in the web editor stands here.',
  }),
  '/help.html': page({
    zh: '在实际系统中，这里显示您自己的说明页面。',
    en: 'In a real installation, a help page of your own stands here.',
  }),
};
