import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SettingSection } from '../../../kit/form/SettingSection';
import { readFusionLimits, supportsFusion } from '../../device/capabilities/fusionFeatures';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { EdgeFusionMode, EdgeSide } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { outputPreviewAtom } from '../editor/outputPreview';
import { useEditFacts } from '../editor/useEditFacts';
import { listShares } from '../model/memberShares';
import { isAmong } from '../mosaic/changeOutputs';
import { outputPositionSection } from '../settings/outputPosition';
import { useScreenStore } from '../stores/screenStore';
import { blendingSwitchSection } from './blendingSwitch';
import {
  areaFeatherSection,
  areaSection,
  listSeamBorders,
  seamFeatherSection,
  toAreaBorder,
  toAreaSpot,
} from './featherSettings';
import { axisOf, BORDER_SIDES } from './outputGrid';
import { bezelSection, edgeMarkSection, overlapSection } from './overlapSettings';
import { readBlending } from './readBlending';
import { resetFusionArea, selectBorder, selectFusionArea } from './selectSeams';
import './blending.css';

/** What happens at the edges of a screen's outputs: room for the frames of panels, or the blending of projectors. */
export function AdvancedSplicingPanel({ screen }: { screen: ScreenRecord }) {
  const preview = useAtomValue(outputPreviewAtom);
  const selected = useScreenStore((state) => state.selectInterfaces);
  useScreenStore((state) => state.isSettingEdgeFusion);
  useScreenStore((state) => state.isSettingEdgeCompensation);
  useScreenStore((state) => state.mosaicDrafts[screen.guid]);
  useEditFacts();
  useDeviceStoresByKey(screen.snList, DeviceStoreKey.xml);
  const shares = listShares(screen);
  const outputs = preview?.guid === screen.guid ? preview.change(screen.mosaic.outputs) : screen.mosaic.outputs;
  const shown = { ...screen, mosaic: { ...screen.mosaic, outputs: [...outputs] } };
  const isBasic = readBlending(screen).mode === EdgeFusionMode.basic;
  return (
    <div className="screen-attr-content screen-overlap">
      <SettingSection section={bezelSection} things={shares} />
      {supportsFusion(screen) && (
        <>
          <SettingSection section={blendingSwitchSection} things={shares} />
          {isBasic ? <BasicBlending screen={shown} /> : <AreaBlending screen={shown} />}
          <SettingSection section={edgeMarkSection} things={shares} />
        </>
      )}
      {selected.length === 1 && (
        <SettingSection
          section={outputPositionSection}
          things={outputs.filter(isAmong(selected.map(bottomInterfaceKey)))}
        />
      )}
    </div>
  );
}

const DIRECTIONS: readonly (readonly [EdgeSide, MessageId])[] = [
  [EdgeSide.left, 'edge-blend-upright-seams'],
  [EdgeSide.top, 'edge-blend-level-seams'],
];

function BasicBlending({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const side = useScreenStore(({ seamSide }) => seamSide);
  const borders = listSeamBorders(screen, side);
  const hintId = screen.mosaic.outputs.length < 2 ? 'screen-edges-one-output' : 'edge-blend-select-border';
  return (
    <>
      <section>
        <h3 className="group-title">{formatMessage({ id: 'screen-attribute-fusion-edge-select' })}</h3>
        <div className="blending-choice">
          {DIRECTIONS.map(([own, id]) => (
            <KitButton
              key={own}
              aria-pressed={axisOf(own) === axisOf(side)}
              type={axisOf(own) === axisOf(side) ? 'primary' : 'default'}
              disabled={listSeamBorders(screen, own).length === 0}
              onClick={() => selectBorder(screen.guid, own)}
            >
              {formatMessage({ id })}
            </KitButton>
          ))}
        </div>
        {borders.length === 0 && <p className="hint">{formatMessage({ id: hintId })}</p>}
      </section>
      {borders.length > 0 && (
        <>
          <SettingSection section={overlapSection} things={[{ ...screen, side }]} />
          <SettingSection section={seamFeatherSection} things={borders} />
        </>
      )}
    </>
  );
}

const SIDE_SECTIONS = BORDER_SIDES.map((side) => ({ side, section: areaFeatherSection(side) }));

/** The areas of the selected output. */
function AreaBlending({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const [selected] = useScreenStore((state) => state.selectInterfaces);
  const currentIndex = useScreenStore((state) => state.currentAreaIndex);
  if (!selected) {
    return (
      <section>
        <h3 className="group-title">{formatMessage({ id: 'edge-blend-area' })}</h3>
        <p className="hint">{formatMessage({ id: 'screen-attribute-interface-tips' })}</p>
      </section>
    );
  }
  const { areaCount, isAreaAdjustable } = readFusionLimits(selected.sn, screen.type, EdgeFusionMode.advanced);
  const index = Math.min(currentIndex, areaCount - 1);
  const spot = toAreaSpot(screen, selected, index);
  return (
    <>
      <section>
        <h3 className="group-title">{selected.name}</h3>
        <div className="blending-choice">
          {Array.from({ length: areaCount }, (_, at) => (
            <KitButton
              key={at}
              aria-pressed={at === index}
              type={at === index ? 'primary' : 'default'}
              onClick={() => selectFusionArea({ currentIndex: at })}
            >
              {formatMessage({ id: 'edge-blend-area-number' }, { number: at + 1 })}
            </KitButton>
          ))}
        </div>
      </section>
      <SettingSection section={areaSection} things={[spot]}>
        {isAreaAdjustable && (
          <KitButton
            disabled={areaSection.setting.findObstacle(spot) !== undefined}
            onClick={() => void resetFusionArea(spot)}
          >
            {formatMessage({ id: 'common-action-reset' })}
          </KitButton>
        )}
      </SettingSection>
      {SIDE_SECTIONS.map(({ side, section }) => (
        <SettingSection key={side} section={section} things={[toAreaBorder(spot, side)]} />
      ))}
    </>
  );
}
