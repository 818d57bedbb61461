// Messages cross between page and shell as text. Both functions are copied into pages, so they use nothing outside.

export function encodeMessage(message: unknown): string {
  return JSON.stringify(message, function (this: Record<string, unknown>, key, converted) {
    const value = this[key];
    if (value === undefined && Array.isArray(this)) return { '\0undefined': true };
    if (!(value instanceof ArrayBuffer || ArrayBuffer.isView(value))) return converted;

    const bytes = ArrayBuffer.isView(value)
      ? new Uint8Array(value.buffer, value.byteOffset, value.byteLength)
      : new Uint8Array(value);
    let text = '';
    for (let at = 0; at < bytes.length; at += 8192) text += String.fromCharCode(...bytes.subarray(at, at + 8192));
    return { '\0bytes': btoa(text) };
  });
}

export function decodeMessage(text: string): unknown {
  return JSON.parse(text, (_key, value) => {
    if (value?.['\0undefined'] === true) return undefined;
    // An `undefined` that was revived in a list has left a hole there. The copy fills it.
    if (Array.isArray(value)) return [...value];
    if (typeof value?.['\0bytes'] !== 'string') return value;

    const characters = atob(value['\0bytes']);
    const bytes = new Uint8Array(characters.length);
    for (let at = 0; at < bytes.length; at++) bytes[at] = characters.charCodeAt(at);
    return bytes;
  });
}
