/** A request or an answer as text for the log, without tokens and without what files hold. */
export const toLog = (value: unknown) =>
  JSON.stringify(value, function (this: Record<string, unknown>, key, converted) {
    if (key === 'token' || key === 'Authorization') return undefined;
    const original = this[key];
    if (original instanceof Error) return { name: original.name, message: original.message, stack: original.stack };
    if (ArrayBuffer.isView(original)) return `${original.byteLength} bytes`;
    return isByteList(original) ? `${original.length} bytes` : converted;
  });

const isByteList = (value: unknown): value is number[] =>
  Array.isArray(value) && value.length > 32 && value.every((item) => typeof item === 'number');
