/*
 * Prepares the page, starts the tool and draws it, and only then hides the splash of a desktop
 * bridge, if present.
 */
import { drawPage } from '../drawPage';
import { preparePage } from '../preparePage';
import { ProductionFrame } from './shell/ProductionFrame';
import { startProduction } from './shell/startProduction';

/** The page of the factory's test tool. */
async function start(): Promise<void> {
  await preparePage();
  startProduction();
  drawPage(<ProductionFrame />);
  void window.desktopBridge?.hideSplash();
}

void start();
