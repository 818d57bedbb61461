/** The user manual as HTML by its languages, which the build makes. */
declare module 'virtual:user-manual' {
  const manual: { readonly 'en-US': string; readonly [locale: string]: string };
  export default manual;
}
