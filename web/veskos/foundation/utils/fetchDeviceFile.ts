/** The most bytes of a file. No picture, font or plug-in has nearly as many. */
const MOST_BYTES = 512 * 1024 ** 2;

/**
 * Fetches a file from an address that a device has named. That might be the address of a command, which the device
 * service takes from this page, or of a file that never ends and takes all the memory.
 */
export async function fetchDeviceFile(address: string, limitMs: number, mostBytes = MOST_BYTES): Promise<Response> {
  // Not decoded as a whole, since a name like "100%" is no valid code. A command has no extension, as files have.
  const path = new URL(address).pathname.replace(/%([2-7][\da-f])/gi, (_, code) =>
    String.fromCharCode(Number.parseInt(code, 16)),
  );
  if (path.startsWith('/vesko/') && !/\.\w+$/.test(path)) throw new Error('the address is that of a command');
  // The browser has to ask again, because the file may have been overwritten.
  const response = await fetch(address, { cache: 'no-cache', signal: AbortSignal.timeout(limitMs) });
  let size = 0;
  const counted = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform(piece, controller) {
      size += piece.length;
      if (size > mostBytes) controller.error(new Error('the file is too large'));
      else controller.enqueue(piece);
    },
  });
  return new Response(response.body?.pipeThrough(counted), response);
}
