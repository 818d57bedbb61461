import { toast } from '../../kit/toast/toast';
import { serviceConnectionAtom } from '../api/stores/serviceConnection';
import { isDeskKnown, recallDesk } from '../desk/knownDesk';
import { formatMessage } from '../foundation/messages/lookup';
import { ConsoleFrame } from './ConsoleFrame';
import { drawPage } from './drawPage';
import { offerShowDump } from './dumpShow';
import { fetchFirstView, fetchOperatingPageWhenIdle } from './navItems';
import { preparePage } from './preparePage';
import { startPage } from './startPage';

const firstView = fetchFirstView();

async function start(): Promise<void> {
  await preparePage();
  const wasAway = window.desktopBridge?.config.wasAway;
  recallDesk(wasAway);
  startPage();
  offerShowDump();
  drawPage(<ConsoleFrame />);
  if (wasAway && isDeskKnown()) toast.warning(formatMessage({ id: 'frame-was-away' }));
}

// The window comes forward when there is something to see in it.
const stopWaiting = serviceConnectionAtom.subscribe(() => {
  stopWaiting();
  void window.desktopBridge?.hideSplash();
  void firstView.then(fetchOperatingPageWhenIdle);
});

void start();
