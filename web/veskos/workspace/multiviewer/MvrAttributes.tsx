/*
 * Builds the side panel for one multiviewer, with placement at the top, then the background, then
 * the card. The placement part follows the selection in the editor store: with windows selected it
 * shows the position and aspect fields inside a knob scope, and otherwise a short notice. The
 * obstacles of the toolbar go down to these fields, and an obstacle to moving also replaces the
 * heading.
 */
import { useShallow } from 'zustand/react/shallow';
import { SectionRows } from '../../../kit/form/SectionRows';
import { KnobScope } from '../../device/settings/KnobScope';
import { findInterface } from '../../device/timing/connectorLabel';
import { ConsoleFunctionType, UiContextArea } from '../../foundation/enums/desk';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { FoldButton } from '../../foundation/ui/SidePanel';
import { nameLayer } from '../../layers/actions/layerRefs';
import { useEditorStore } from '../../layers/layerEditorStore';
import { useToolObstacles } from '../../layers/placement/toolbarState';
import { MvrCardSection } from '../../screens/multiviewer/MvrCardSection';
import { mvrBackgroundSection } from '../../screens/multiviewer/mvrBackground';
import { AspectField } from '../attributes/AspectField';
import { PositionFields } from '../attributes/PositionFields';
import '../attributes/layerAttributes.css';

/**
 * Stands outside the component so that each render hands KnobScope the same array.
 */
const KNOB_PLACE = [UiContextArea.mvr, UiContextArea.selectedWindow];

/** The place of the selected windows, the colour between them, and the card that sends the multiviewer. */
export function MvrAttributes({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  // The selector builds a new array at each call, so useShallow compares the items and spares a
  // render while the same windows stay selected. The joined names also serve as keys below:
  // another selection mounts the fields afresh, and no local state passes from one window to the
  // next.
  const selected = useEditorStore(useShallow(({ selectedLayerData }) => selectedLayerData.map(nameLayer)));
  const obstacles = useToolObstacles();
  // sn comes after the spread, so the number of the device wins over a field of that name in
  // screenInfo.
  const things = screen.deviceList.map(({ sn, screenInfo }) => ({ ...screenInfo, sn }));
  // The first output alone decides the slot of the card. Without outputs both are undefined.
  const [output] = screen.mosaic.outputs;
  return (
    <PanelSection
      className="layer-attributes"
      title={formatMessage({ id: 'mvr-attribute' })}
      note={screen.name}
      tools={<FoldButton />}
    >
      <div className="scroller">
        <div className="placement">
          <h3 className="group-title" data-obstacle={Boolean(selected.length > 0 && obstacles.move)} role="status">
            {formatMessage({ id: (selected.length > 0 && obstacles.move) || 'mvr-layer-attr-layer-pos' })}
          </h3>
          {selected.length > 0 ? (
            <KnobScope type={ConsoleFunctionType.mvrParamAdjustment} preConditions={KNOB_PLACE}>
              <PositionFields key={selected.join()} screen={screen} obstacles={obstacles} />
              <AspectField key={`aspect ${selected.join()}`} obstacleId={obstacles.shape} />
            </KnobScope>
          ) : (
            <p className="quiet">{formatMessage({ id: 'mvr-no-selection' })}</p>
          )}
        </div>
        <div id="mvr-attr-bg" className="placement">
          <SectionRows section={mvrBackgroundSection} things={things} />
        </div>
        <MvrCardSection sn={screen.sn} slot={output && findInterface(output.sn, output.interfaceId)?.slotId} />
      </div>
    </PanelSection>
  );
}
