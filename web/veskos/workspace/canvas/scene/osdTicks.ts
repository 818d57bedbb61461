import { deviceManager } from '../../../device/core/DeviceManager';
import { OsdComponentType } from '../../../foundation/enums/layer';
import { OnOff } from '../../../foundation/enums/screen';
import { createAtom } from '../../../foundation/stores/atom';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { watchFields } from '../../../foundation/stores/storeFields';
import { stopAll } from '../../../foundation/utils/stopAll';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { collectPgmPvwEchoIds } from '../../../layers/lookups/shownSources';
import { activeScreenGuidAtom } from '../../../layers/multiviewer/editedMultiviewer';
import { isTextOsdLayer } from '../../../layers/osd/isTextOsdLayer';
import { listComponents } from '../../../layers/osd/listComponents';
import { fontRevisionAtom } from '../../../layers/osd/osdFonts';
import { readClockTimeMs } from '../../../layers/osd/osdTextBox';
import { clockDiffAtom } from '../../../layers/osd/serviceClock';
import { readScreenLayers } from '../../../layers/screenLayers';

const SECOND_MS = 1000;
const MOVING_FRAME_MS = 40;
/** Is added to each pause, because timers may fire a little early and would then find the old second. */
const LATE_MS = 5;

/** Counts the moments at which the texts on the screens look different although nobody has changed them. */
export const osdTickAtom = createAtom('osd-tick', 0);

/**
 * Gives the time until a text looks different. Gives nothing while no text moves and no clock is shown, so that the
 * canvas asks for no frames.
 */
function findPauseMs(): number | undefined {
  const multiviewer = activeScreenGuidAtom.get();
  // A programme can be seen inside another screen, too, and most of all in a multiviewer.
  const seen = collectPgmPvwEchoIds(multiviewer ? [multiviewer] : useEditorStore.getState().viewScreenList);
  const components = seen
    .flatMap(readScreenLayers)
    .filter((layer) => layer.enable === OnOff.on && isTextOsdLayer(layer))
    .flatMap((layer) => listComponents(layer).map((component) => ({ sn: layer.sn, component })));
  const moves = components.some(({ component: { dynamicText } }) => dynamicText?.word && dynamicText.speed > 0);
  if (moves) return MOVING_FRAME_MS;
  // The clocks of two devices need not change at the same moment.
  const pauses = components.flatMap(({ sn, component: { componentType, date } }) =>
    componentType === OsdComponentType.time && date
      ? SECOND_MS - (readClockTimeMs(date, sn) % SECOND_MS) + LATE_MS
      : [],
  );
  return pauses.length > 0 ? Math.min(...pauses) : undefined;
}

/** Tells the canvas when to draw its texts anew. Gives the function that ends this. */
export function followOsdTicks(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let dueAt = Infinity;

  /**
   * Plans the next change. A pause that is running is only shortened, as a drag changes the layers too often to begin a
   * new one.
   */
  function plan(): void {
    const pauseMs = findPauseMs() ?? Infinity;
    if (performance.now() + pauseMs >= dueAt) return;
    clearTimeout(timer);
    dueAt = performance.now() + pauseMs;
    timer = setTimeout(tick, pauseMs);
  }

  function tick(): void {
    dueAt = Infinity;
    osdTickAtom.set(osdTickAtom.get() + 1);
    plan();
  }

  const refresh = () => osdTickAtom.set(osdTickAtom.get() + 1);
  plan();
  return stopAll(
    watchFields(useEditorStore, ['layerList', 'viewScreenList', 'screenListModel'], plan),
    activeScreenGuidAtom.subscribe(plan),
    fontRevisionAtom.subscribe(refresh),
    // A device tells its fonts after its layers. Until then no font can be fetched.
    deviceManager.watchSection(DeviceStoreKey.osdFontList, refresh),
    clockDiffAtom.subscribe(refresh),
    () => clearTimeout(timer),
  );
}
