/**
 * The document of the frame in which a module runs. It has an origin of its own, and its policy also holds for the
 * worker that it makes. So the module reaches neither the page nor its storage, nor any server.
 */
const POLICY = "default-src 'none'; script-src 'unsafe-inline' 'wasm-unsafe-eval' blob:; worker-src blob:";
const DOCUMENT = `<!doctype html><meta http-equiv="Content-Security-Policy" content="${POLICY}"><script>
let worker;
onmessage = ({ data, ports }) => {
  worker = new Worker(URL.createObjectURL(new Blob([data.script])));
  worker.postMessage(data, ports);
};
</script>`;

/** The thread of an assessment module, with the port to it. */
export interface ModuleThread {
  port: MessagePort;
  end(): void;
}

/** Starts a module in the worker of a frame. Whatever it does there, it ends with the frame. */
export async function startModuleThread(sn: string, file: BufferSource): Promise<ModuleThread> {
  const { MODULE_SCRIPT } = await import('./moduleScript');
  const frame = Object.assign(document.createElement('iframe'), { hidden: true, srcdoc: DOCUMENT });
  frame.sandbox.add('allow-scripts');
  const { port1: port, port2: portOfModule } = new MessageChannel();
  const isLoaded = new Promise((resolve) => frame.addEventListener('load', resolve, { once: true }));
  document.body.append(frame);
  await isLoaded;
  frame.contentWindow?.postMessage({ script: MODULE_SCRIPT, sn, file }, '*', [portOfModule]);
  const end = () => {
    frame.remove();
    port.close();
  };
  return { port, end };
}
