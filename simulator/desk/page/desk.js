// @ts-check
/** @import { DeskAction, DeskNews } from '../DeskSockets' */
/** @import { DeskView, KeyArea } from '../deskView' */
import { createControls } from './controls.js';
import { find } from './elements.js';
import { createKeyArea } from './keys.js';

const RETRY_MS = 1000;

const DARKNESS = {
  unbound:
    'The desk is dark: it works for no computer or no switcher. Bind it in the window Orlan MINI of the console.',
  noSnapshot: 'The desk is dark: no console has sent a snapshot. Open the console, then press Connect.',
  emptySnapshot: 'The desk is dark: the snapshot is empty. The console has no project open, or shows a settings page.',
};
const UNREACHABLE = 'The simulator does not answer. Trying again…';

/** @type {WebSocket} */
let socket;
let sentCount = 0;
/** @type {((view: DeskView, isUpToDate: boolean) => void)[] | undefined} */
let drawers;

/**
 * Sends an action, or drops it while there is no connection: a key that went out later would come as a surprise.
 * @param {DeskAction} action
 */
function act(action) {
  if (socket.readyState !== WebSocket.OPEN) return;
  sentCount++;
  socket.send(JSON.stringify(action));
}

/** @param {DeskNews} news */
function show({ view, actionCount, failure }) {
  const areas = /** @type {KeyArea[]} */ (Object.keys(view.keys));
  drawers ??= [...areas.map((area) => createKeyArea(area, act)), createControls(view, act)];
  for (const draw of drawers) draw(view, actionCount === sentCount);
  if (view.name) find('h1').textContent = view.name;
  find('#snapshots').textContent = describeSnapshots(view);
  showState(true, failure ? `That did nothing: ${failure}.` : view.darkness ? DARKNESS[view.darkness] : '');
}

/** @param {DeskView} view */
function describeSnapshots({ snapshotCount, lastSnapshotAtMs, darkness }) {
  if (lastSnapshotAtMs === undefined) return darkness ? 'No snapshot yet' : 'Snapshot from before this page';
  return `Snapshot ${snapshotCount} at ${new Date(lastSnapshotAtMs).toLocaleTimeString('en-GB')}`;
}

/**
 * @param {boolean} isLive
 * @param {string} notice
 */
function showState(isLive, notice) {
  find('main').inert = !isLive;
  find('#connect').toggleAttribute('disabled', !isLive);
  // The same text is not written again, because a screen reader would repeat it.
  if (find('#notice').textContent !== notice) find('#notice').textContent = notice;
}

function openSocket() {
  sentCount = 0;
  socket = new WebSocket(`${location.origin.replace('http', 'ws')}/desk/ws${location.search}`);
  socket.onmessage = ({ data }) => show(JSON.parse(data));
  socket.onclose = () => {
    showState(false, UNREACHABLE);
    setTimeout(openSocket, RETRY_MS);
  };
}

find('#connect').onclick = () => act({ kind: 'connect' });
openSocket();
