import { lazy, Suspense } from 'react';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { createAtom } from '../../../foundation/stores/atom';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { selectLayers } from '../gestures/selectOnCanvas';
import type { ViewWindow } from '../scene/canvasScene';

/** The LED screens whose cabinets are shown in place of the video, by guid. @owner page */
const cabinetViewsAtom = createAtom<ReadonlySet<string>>('cabinet-views', new Set());

// The diagram is loaded when it is first shown. It brings a good deal of code along, and few shows have LED walls.
const SubScreenChooser = lazy(async () => ({
  default: (await import('../../wall/SubScreenChooser')).SubScreenChooser,
}));

const useHasCanvases = (guid: string) =>
  useLedScreenStore(({ ledScreenList }) =>
    ledScreenList.some((share) => share.guid === guid && share.canvasInfoList.length > 0),
  );

/** Switches an LED screen between its video and its cabinets. */
export function LedTopBar({ window: { guid, name } }: { window: ViewWindow }) {
  const formatMessage = useFormatMessage();
  const hasCanvases = useHasCanvases(guid);
  const shown = useAtomValue(cabinetViewsAtom);
  if (!hasCanvases) return null;
  const isOn = shown.has(guid);

  function choose(showsCabinets: boolean): void {
    const others = [...shown].filter((one) => one !== guid);
    cabinetViewsAtom.set(new Set(showsCabinets ? [...others, guid] : others));
    // Layers that go out of sight are no longer selected, so that none of them is edited unseen.
    if (showsCabinets) selectLayers([]);
  }

  return (
    <fieldset className="led-top-bar" aria-label={name}>
      <button type="button" aria-pressed={!isOn} onClick={() => choose(false)}>
        {formatMessage({ id: 'led-screen-attr-video' })}
      </button>
      <button type="button" aria-pressed={isOn} onClick={() => choose(true)}>
        {formatMessage({ id: 'screen-led-cabinet' })}
      </button>
    </fieldset>
  );
}

/** The cabinets of an LED screen, which lie over its video. */
export function CabinetView({ window: { guid } }: { window: ViewWindow }) {
  const isOn = useAtomValue(cabinetViewsAtom).has(guid);
  if (!useHasCanvases(guid) || !isOn) return null;
  return (
    <div className="cabinet-view">
      <Suspense>
        <SubScreenChooser guid={guid} />
      </Suspense>
    </div>
  );
}
