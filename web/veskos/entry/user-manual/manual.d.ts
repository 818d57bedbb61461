/** The user manual as HTML, which the build makes. */
declare module 'virtual:user-manual' {
  const manual: string;
  export default manual;
}
