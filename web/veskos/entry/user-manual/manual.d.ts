/** The manual as HTML. The build makes it. */
declare module 'virtual:user-manual' {
  const manual: string;
  export default manual;
}
