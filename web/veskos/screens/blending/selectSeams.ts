// What is chosen on the canvas and in the form to be blended: the seams of one direction, or an area of an output.
import { readFusionLimits } from '../../device/capabilities/fusionFeatures';
import { EdgeFusionMode, EdgeSide, SpliceMode } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { watchFields } from '../../foundation/stores/storeFields';
import { activateScreenView, selectOutputs } from '../editor/outputSelection';
import { useScreenStore } from '../stores/screenStore';
import { handelAdvancedAreaReset, handeleSetCurrentAreaIndex } from './areaBlending';
import { type AreaSpot, areaSetting } from './featherSettings';
import { axisOf } from './outputGrid';
import { readBlending } from './readBlending';

/** Shows a screen by its layout, or by what happens at the edges of its outputs. */
export function handleAttrTypeChange(guid: string, attrType: SpliceMode): void {
  activateScreenView(guid);
  const { currentScreen, setCurrentSpliceMode } = useScreenStore.getState();
  const isBasic = currentScreen && readBlending(currentScreen).mode === EdgeFusionMode.basic;
  if (attrType === SpliceMode.advancedSplicing && isBasic) selectOutputs(guid, []);
  useScreenStore.setState({ seamSide: EdgeSide.none });
  setCurrentSpliceMode(attrType);
}

/** Choosing the same direction again lifts the choice. */
export function selectBorder(guid: string, side: EdgeSide): void {
  activateScreenView(guid);
  useScreenStore.setState(({ seamSide }) => ({ seamSide: axisOf(seamSide) === axisOf(side) ? EdgeSide.none : side }));
}

/** Shows each newly chosen screen by its layout, with no seam or area chosen. Gives the function that ends this. */
export function followSeams(): () => void {
  let guid = useScreenStore.getState().currentScreen?.guid;
  return watchFields(useScreenStore, ['currentScreen'], () => {
    const { currentScreen } = useScreenStore.getState();
    if (guid === currentScreen?.guid) return;
    guid = currentScreen?.guid;
    useScreenStore.setState({ currentSpliceMode: SpliceMode.topology, currentAreaIndex: 0, seamSide: EdgeSide.none });
  });
}

/** Chooses an area of the selected output. */
export function selectFusionArea({ currentIndex }: { currentIndex: number }): void {
  const { currentScreen, selectInterfaces } = useScreenStore.getState();
  const [output] = selectInterfaces;
  if (!currentScreen || !output) return;
  const limits = readFusionLimits(output.sn, currentScreen.type, EdgeFusionMode.advanced);
  useScreenStore.setState({ currentAreaIndex: handeleSetCurrentAreaIndex(currentIndex, limits) });
}

/** Gives an area the size of what its output shows. */
export function resetFusionArea(spot: AreaSpot): Promise<boolean> {
  const { areaIndex } = spot;
  const limitsOf = ({ sn }: { sn: string }) => readFusionLimits(sn, spot.screenType, EdgeFusionMode.advanced);
  return areaSetting.set([spot], (area, output) => {
    const name = { outputKey: bottomInterfaceKey(output), areaIndex };
    const [reset] = handelAdvancedAreaReset([output], name, limitsOf);
    return { ...area, ...reset?.area.find(({ index }) => index === areaIndex) };
  });
}
