// What is chosen on the canvas and in the form to be blended: the seams of one direction, or an area of an output.
import { keepIfEqual } from '../../../common/isEqual';
import { readFusionLimits } from '../../device/capabilities/fusionFeatures';
import { EdgeFusionMode, EdgeSide, SpliceMode } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { watchFields, writeChangedFields } from '../../foundation/stores/storeFields';
import { activateScreenView, selectOutputs } from '../editor/outputSelection';
import { useScreenStore } from '../stores/screenStore';
import { handelAdvancedAreaReset, handeleSetCurrentAreaIndex } from './areaBlending';
import { readBasicGammaInfo, readOverlapWidthInfo } from './basicBlending';
import { type AreaSpot, areaSetting } from './featherSettings';
import { handelSetOverlapBorder } from './outputGrid';
import { readBlending } from './readBlending';

/** Shows a screen by its layout, or by what happens at the edges of its outputs. */
export function handleAttrTypeChange(guid: string, attrType: SpliceMode): void {
  activateScreenView(guid);
  const { currentScreen, setCurrentSpliceMode } = useScreenStore.getState();
  const isBasic = currentScreen && readBlending(currentScreen).mode === EdgeFusionMode.basic;
  if (attrType === SpliceMode.advancedSplicing && isBasic) selectOutputs(guid, []);
  showSeams(EdgeSide.none);
  setCurrentSpliceMode(attrType);
}

/** Choosing the same direction again lifts the choice. */
export function selectBorder(guid: string, side: EdgeSide): void {
  activateScreenView(guid);
  showSeams(handelSetOverlapBorder(useScreenStore.getState().overlapWidthInfo.type, { tag: 'overlap', data: side }));
}

function showSeams(side: EdgeSide): void {
  const { currentScreen: screen, overlapWidthInfo, basicGammaInfo } = useScreenStore.getState();
  const outputs = screen?.mosaic.outputs ?? [];
  const limitsOf = ({ sn }: { sn: string }) => readFusionLimits(sn, screen?.type ?? 0, EdgeFusionMode.basic);
  writeChangedFields(useScreenStore, {
    overlapWidthInfo: keepIfEqual(overlapWidthInfo, readOverlapWidthInfo(outputs, side)),
    basicGammaInfo: keepIfEqual(basicGammaInfo, readBasicGammaInfo(outputs, side, limitsOf)),
  });
}

/** Shows each newly chosen screen by its layout, with no seam or area chosen. Gives the function that ends this. */
export function followSeams(): () => void {
  let guid = useScreenStore.getState().currentScreen?.guid;
  return watchFields(useScreenStore, ['currentScreen'], () => {
    const { currentScreen, overlapWidthInfo, setCurrentSpliceMode } = useScreenStore.getState();
    if (guid === currentScreen?.guid) {
      showSeams(overlapWidthInfo.type);
      return;
    }
    guid = currentScreen?.guid;
    setCurrentSpliceMode(SpliceMode.topology);
    useScreenStore.setState({ currentAreaIndex: 0 });
    showSeams(EdgeSide.none);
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
