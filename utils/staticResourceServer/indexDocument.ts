/** The base address for the index document of an app or an entry page. No other file has one. */
export function getHtmlBaseHref(path: string): string | undefined {
  return /^(\/web\/(?:veskos\/entry\/)?[^/]+\/)index\.html$/i.exec(path)?.[1];
}

/** Lets an index document find its assets from whatever route it is served on. */
export function rewriteHtmlWithBase(html: string, base: string): string {
  const isStandaloneApp = !base.toLowerCase().startsWith('/web/veskos/');
  const pointed = isStandaloneApp ? html.replace(/\b((?:src|href)=["'])\/(?!\/)/gi, (_, start) => start + base) : html;
  if (/<base\s/i.test(pointed)) return pointed;
  return pointed.replace(/<head(?:\s[^>]*)?>/i, (head) => `${head}\n    <base href="${base}" />`);
}

/** Puts a script at the beginning of a document, where it runs before all others. */
export const insertScript = (html: string, script?: string) =>
  script
    ? html.replace(
        /<head(?:\s[^>]*)?>/i,
        (head) => `${head}<script>${script.replace(/<\/script/gi, '<\\/script')}</script>`,
      )
    : html;
