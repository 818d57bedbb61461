/*
 * Draws the side panel with the settings of the open wall and of what is selected on it. The
 * sections take the wall from their parent and, where they depend on the selection, read that from
 * the LED screen store themselves. Those for position, group and model vanish when they have
 * nothing to work on. Changes are handed to the functions that edit the wall, and the fields show
 * the values of the wall and the library, not copies of their own. While the wall reports an
 * obstacle, these fields are disabled.
 */
import { Select } from 'antd';
import { useDeferredValue, useEffect, useMemo } from 'react';
import { getBoundingRect } from '../../../../common/geometry/rectangles';
import { KitInputNumber } from '../../../../kit/controls/numberInput';
import { InputByte } from '../../../../kit/controls/textInputs';
import { useTypedText } from '../../../../kit/controls/useTypedText';
import { FoldingSection } from '../../../../kit/form/SettingSection';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { PanelSection } from '../../../foundation/ui/PanelSection';
import { FoldButton, SidePanel } from '../../../foundation/ui/SidePanel';
import { NAME_MAX_BYTES } from '../../../foundation/ui/TextField';
import { formatSize } from '../../../foundation/utils/formatTiming';
import { CabinetSettings } from '../../../screens/led/CabinetSettings';
import { setCabinetGroupColor, setCabinetGroupName } from '../../../screens/led/cabinetGroups';
import { LedCanvasSection } from '../../../screens/led/LedCanvasSection';
import { useTargetCabinets } from '../../../screens/led/useTargetCabinets';
import { cabinetModelsAtom, changeCabinetModel, loadCabinetModels, nameCabinetModel } from '../edit/cabinetModel';
import { toSelectedKeys } from '../edit/wallSelection';
import { PortBackupSection } from '../ports/PortBackupSection';
import type { OpenWall } from './useOpenWall';
import { moveOnWall } from './WallEditor';

/** The attributes of the wall, and of the cabinets that are selected on it. */
export function WallAttributes({ wall }: { wall: OpenWall }) {
  const formatMessage = useFormatMessage();
  const title = formatMessage({ id: 'screen-attribute' });
  // The settings are drawn after the wall, as those of thousands of cabinets take a moment to compare.
  const isSettled = useDeferredValue(true, false);
  // The first render draws the frame and its title alone, as the deferred value begins as false.
  // React then renders again in the background with true, which brings in the sections. The key on
  // the content makes them start afresh for another wall or device part.
  return (
    <SidePanel name="led-wall-side" side="right" label={title}>
      <PanelSection className="screen-attr" title={title} tools={<FoldButton />}>
        <div className="screen-attr-content" key={`${wall.guid} ${wall.sn}`}>
          {isSettled && <Sections wall={wall} />}
        </div>
      </PanelSection>
    </SidePanel>
  );
}

/**
 * Split off so that none of the sections' hooks and comparisons run until the panel has settled.
 */
const Sections = ({ wall }: { wall: OpenWall }) => (
  <>
    <LedCanvasSection shares={wall.shares} />
    <PositionSection wall={wall} />
    <GroupSection wall={wall} />
    <CabinetSettings shares={wall.shares} />
    <CabinetModelSection wall={wall} />
    <PortBackupSection wall={wall} />
  </>
);

/** The fields that move what is selected, cabinets and empty places alike. */
function PositionSection({ wall: { guid, scene, obstacle } }: { wall: OpenWall }) {
  const formatMessage = useFormatMessage();
  // The two halves of the selection are read by selectors of their own. Each returns the stored
  // reference, so the memo below is recomputed when one of them or the scene really changes.
  const ids = useLedScreenStore(({ currentCabinetIdsMap }) => currentCabinetIdsMap);
  const places = useLedScreenStore(({ currentEmptyCabinetIds }) => currentEmptyCabinetIds);
  const selected = useMemo(() => {
    // Cabinets and empty places share one kind of key, so a single set finds both in the scene.
    // Keys that the scene no longer has simply match nothing.
    const keys = toSelectedKeys(ids, places);
    return scene.cabinets.filter(({ key }) => keys.has(key));
  }, [scene, ids, places]);
  // Comes after the hooks, which React needs to run in the same order at each render, and before
  // the bounding box, which needs at least one cabinet.
  if (selected.length === 0) return null;
  // The fields show the top left corner of the box around the whole selection, not the position of
  // a single cabinet.
  const { x, y } = getBoundingRect(selected);
  const at = { x, y };
  // Turns the typed position into a shift for the whole selection, so the cabinets keep their
  // places relative to one another. With the corner at x 192 and 200 typed, all move by x 8 and y
  // 0. The computed key overwrites just the axis that was edited.
  const move = (axis: 'x' | 'y', value: number) => moveOnWall(guid, selected, { x: 0, y: 0, [axis]: value - at[axis] });
  return (
    <FoldingSection titleId="screen-led-cabinet-position">
      <div className="fenn-field-row narrow-fields">
        {(['x', 'y'] as const).map((axis) => (
          <KitInputNumber
            key={axis}
            aria-label={`${formatMessage({ id: 'screen-led-cabinet-position' })} ${axis.toUpperCase()}`}
            prefix={axis.toUpperCase()}
            style={{ width: '100%' }}
            disabled={Boolean(obstacle)}
            value={at[axis]}
            onComplete={(value) => value !== at[axis] && move(axis, value)}
          />
        ))}
      </div>
    </FoldingSection>
  );
}

/** The groups of the selected cabinets. */
function GroupSection({ wall: { groups, obstacle } }: { wall: OpenWall }) {
  const formatMessage = useFormatMessage();
  const ids = useLedScreenStore(({ currentCabinetIdsMap }) => currentCabinetIdsMap);
  // A group belongs here if at least one of its cabinets is selected on the same device. The
  // device is looked up first, since the same cabinet id may occur on another one.
  const own = groups.filter(({ deviceSn, cabinetIDs }) => ids.get(deviceSn)?.some((id) => cabinetIDs.includes(id)));
  // The name and colour shown are those of the first group, but a change is given to all groups in
  // the list. With groups P and Q selected, the field shows P, and a new name goes to both.
  const [first] = own;
  if (!first) return null;
  return (
    <FoldingSection titleId="screen-led-cabinet-group">
      <div className="fenn-field-row" data-kind="text">
        <span className="fenn-field-label">{formatMessage({ id: 'screen-led-cabinet-group-name' })}</span>
        {/* What was typed for one group must never be given to the next. */}
        <GroupName
          key={`${first.deviceSn} ${first.groupId}`}
          name={first.name}
          groups={own}
          isDisabled={Boolean(obstacle)}
        />
      </div>
      <label className="fenn-field-row">
        <span className="fenn-field-label">{formatMessage({ id: 'screen-led-cabinet-group-color' })}</span>
        <input
          type="color"
          disabled={Boolean(obstacle)}
          value={first.color.toLowerCase()}
          onChange={({ target }) => void setCabinetGroupColor(own, target.value)}
        />
      </label>
    </FoldingSection>
  );
}

/**
 * The name is that of the first group, while the groups are all those that will take the new one.
 */
interface GroupNameProps {
  name: string;
  groups: OpenWall['groups'];
  isDisabled: boolean;
}

/**
 * A component of its own so that the key set by its parent can throw away the typed text when the
 * first group changes.
 */
function GroupName({ name, groups, isDisabled }: GroupNameProps) {
  const formatMessage = useFormatMessage();
  const { field } = useTypedText({
    value: name,
    isDisabled,
    // An empty text is dropped, so a group keeps its name when the field is cleared. The void
    // keeps the result of the call from being returned to the hook.
    take: (wanted) => void (wanted && setCabinetGroupName(groups, wanted)),
  });
  return (
    <InputByte
      {...field}
      aria-label={formatMessage({ id: 'screen-led-cabinet-group-name' })}
      isTrim={false}
      maxLength={NAME_MAX_BYTES}
    />
  );
}

/** The model of the selected cabinets, and what they can become by the library. */
function CabinetModelSection({ wall: { guid, sn, shares, obstacle } }: { wall: OpenWall }) {
  const formatMessage = useFormatMessage();
  const cabinets = useTargetCabinets(shares);
  // Goes by the size of the map, so the effect below runs when a selection begins or ends, not
  // when it moves from one cabinet to another. Selected empty places are kept elsewhere and do not
  // count.
  const hasSelection = useLedScreenStore(({ currentCabinetIdsMap }) => currentCabinetIdsMap.size > 0);
  const library = useAtomValue(cabinetModelsAtom);
  // No report tells of the library, and a backup may have brought another one.
  useEffect(() => void (hasSelection && loadCabinetModels()), [hasSelection]);
  // Without a selection the whole wall would get another model by a single choice.
  if (!hasSelection || cabinets.length === 0) return null;
  // Each model is named once, however many cabinets share it: three cabinets of models P, P and Q
  // give "P, Q".
  const models = [...new Set(cabinets.map(({ cabinetBaseInfo }) => cabinetBaseInfo.modelName))];
  const sizes = [...new Set(cabinets.map(formatSize))];

  // The library may hold entries of several devices. Only those of the device shown are offered,
  // and the choice is looked up among these as well.
  const own = library.filter((entry) => entry.sn === sn);
  return (
    <FoldingSection titleId="screen-led-cabinet-type">
      <Select
        aria-label={formatMessage({ id: 'screen-led-cabinet-type' })}
        style={{ width: '100%' }}
        disabled={Boolean(obstacle)}
        value={null}
        placeholder={models.join(', ')}
        options={own.map((entry) => ({ value: entry.id, label: nameCabinetModel(entry) }))}
        onChange={(id) => {
          // The value of the field stays null, so it keeps showing the present models as its
          // placeholder and picking an entry acts as a command. The entry is looked up by id
          // because the change needs all of it.
          const entry = own.find((one) => one.id === id);
          if (entry) void changeCabinetModel(entry, cabinets, guid);
        }}
      />
      <div className="fenn-field-row">
        <span className="fenn-field-label">{formatMessage({ id: 'cabinet-size' })}</span>
        <output>{sizes.join(', ')}</output>
      </div>
    </FoldingSection>
  );
}
