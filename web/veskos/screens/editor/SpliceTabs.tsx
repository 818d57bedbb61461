import { PanelRadio } from '../../../kit/controls/smallControls';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { SpliceMode } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { hasEdgeSettings } from '../blending/hasEdgeSettings';
import { handleAttrTypeChange } from '../blending/selectSeams';
import { useScreenStore } from '../stores/screenStore';

const MODES = [SpliceMode.topology, SpliceMode.advancedSplicing];
const TITLES: readonly MessageId[] = ['attribute-topology', 'attribute-advanced-splicing'];

/** Whether a view, and the attributes beside it, show the layout of the outputs or what happens at their edges. */
export function SpliceTabs({ screen }: { screen: ScreenRecord }) {
  // The tabs come with the description.
  useDeviceStoresByKey(screen.snList, DeviceStoreKey.xml);
  const mode = useScreenStore((state) =>
    state.selectedId === screen.guid ? state.currentSpliceMode : SpliceMode.topology,
  );
  // The tabs stay for an operator who looks at the edges when the screen loses all but one output. There must be a way
  // back.
  if (mode === SpliceMode.topology && !hasEdgeSettings(screen)) return null;
  return (
    <PanelRadio
      tabArray={TITLES}
      clickedIndex={MODES.indexOf(mode)}
      onClick={(index) => handleAttrTypeChange(screen.guid, MODES[index] ?? SpliceMode.topology)}
    />
  );
}
