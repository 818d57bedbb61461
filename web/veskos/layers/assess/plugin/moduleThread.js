// @ts-nocheck Go's support runtime stands before this text and brings the class `Go`, for which there are no types.
// Starts an assessment module and calls its functions. It runs in a thread that reaches nothing but the port to the
// page, so whatever a module does stays there.

const WAIT_MS = 2000;
const POLL_MS = 50;
const EXPECTED = ['initAssessParam', 'assessLayersResource', 'updateResourceCache', 'getSlotResource'];

globalThis.onmessage = ({ data, ports: [page] }) =>
  start(data, page).catch((error) => page.postMessage({ id: 0, failure: String(error) }));

async function start({ sn, file }, page) {
  const go = new Go();
  const { gojs } = go.importObject;
  // Modules of older versions of Go know the same functions under the name "go".
  const { instance } = await WebAssembly.instantiate(file, { ...go.importObject, go: gojs });
  const methods = new Map();
  const record = { id: sn, methods, go, wasm: instance, isInited: false, isEnabled: true };
  globalThis._instance = record;
  go.run(instance).then(() => page.postMessage({ hasEnded: true }));

  // A module may register its functions a while after its start, or put them into the record itself.
  const find = (name) => (typeof record[name] === 'function' ? record[name] : methods.get(name));
  for (const end = Date.now() + WAIT_MS; !EXPECTED.every(find) && Date.now() < end; ) {
    await new Promise((resume) => setTimeout(resume, POLL_MS));
  }
  page.onmessage = ({ data: { id, calls } }) => {
    try {
      const answers = calls.map(([name, ...args]) => find(name)?.(...args));
      // A module that has panicked in a call has given no answer.
      page.postMessage(go.exited ? { hasEnded: true } : { id, answer: answers.at(-1) });
    } catch (error) {
      page.postMessage({ id, failure: String(error) });
    }
  };
  page.postMessage({ id: 0, answer: [...new Set([...EXPECTED, ...methods.keys()])].filter(find) });
}
