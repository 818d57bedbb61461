import { Input, Select } from 'antd';
import { useEffect, useMemo, useState } from 'react';
import { getBoundingRect } from '../../../../common/geometry/rectangles';
import { KitInputNumber } from '../../../../kit/controls/numberInput';
import { FoldingSection } from '../../../../kit/form/SettingSection';
import { toast } from '../../../../kit/toast/toast';
import { tellRefusal } from '../../../api/changes/tellRefusal';
import { isSuccess } from '../../../api/client/serviceReply';
import {
  getCabinetBcpResidualSpace,
  getPacketList,
  postCabinetSize,
  putCabinetBcpUpgrade,
} from '../../../api/endpoints/topology';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { CabinetLibraryKind } from '../../../foundation/enums/device';
import type { CabinetLibraryEntry } from '../../../foundation/types/cabinet';
import type { OnDevice } from '../../../foundation/types/deviceKey';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { PanelSection } from '../../../foundation/ui/PanelSection';
import { FoldButton, SidePanel } from '../../../foundation/ui/SidePanel';
import { CabinetSettings } from '../../../screens/led/CabinetSettings';
import { setCabinetGroupColor, setCabinetGroupName } from '../../../screens/led/cabinetGroups';
import { toCabinetTargets } from '../../../screens/led/cabinetSettings';
import { LedCanvasSection } from '../../../screens/led/LedCanvasSection';
import { useTargetCabinets } from '../../../screens/led/useTargetCabinets';
import { toSelectedKeys } from '../edit/wallSelection';
import { PortBackupSection } from '../ports/PortBackupSection';
import type { OpenWall } from './useOpenWall';
import { moveOnWall } from './WallEditor';

/** What is known of the wall, and of the cabinets that are selected on it. */
export function WallAttributes({ wall }: { wall: OpenWall }) {
  const formatMessage = useFormatMessage();
  const title = formatMessage({ id: 'screen-attribute' });
  return (
    <SidePanel name="led-wall-side" side="right" label={title}>
      <PanelSection className="screen-attr" title={title} tools={<FoldButton />}>
        <div className="screen-attr-content" key={`${wall.guid} ${wall.sn}`}>
          <LedCanvasSection shares={wall.shares} />
          <PositionSection wall={wall} />
          <GroupSection wall={wall} />
          <CabinetSettings shares={wall.shares} />
          <CabinetModelSection wall={wall} />
          <PortBackupSection wall={wall} />
        </div>
      </PanelSection>
    </SidePanel>
  );
}

/** Moves what is selected, cabinets and empty places alike. */
function PositionSection({ wall: { scene, obstacle } }: { wall: OpenWall }) {
  const formatMessage = useFormatMessage();
  const ids = useLedScreenStore(({ currentCabinetIdsMap }) => currentCabinetIdsMap);
  const places = useLedScreenStore(({ currentEmptyCabinetIds }) => currentEmptyCabinetIds);
  const selected = useMemo(() => {
    const keys = toSelectedKeys(ids, places);
    return scene.cabinets.filter(({ key }) => keys.has(key));
  }, [scene, ids, places]);
  if (selected.length === 0) return null;
  const { x, y } = getBoundingRect(selected);
  const at = { x, y };
  const move = (axis: 'x' | 'y', value: number) => moveOnWall(selected, { x: 0, y: 0, [axis]: value - at[axis] });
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
  const own = groups.filter(({ deviceSn, cabinetIDs }) => ids.get(deviceSn)?.some((id) => cabinetIDs.includes(id)));
  const [first] = own;
  const [name, setName] = useState<string>();
  useEffect(() => setName(undefined), [first?.groupId]);
  if (!first) return null;
  function rename(): void {
    if (name?.trim() && name !== first?.name) void setCabinetGroupName(own, name.trim());
    else setName(undefined);
  }
  return (
    <FoldingSection titleId="screen-led-cabinet-group">
      <div className="fenn-field-row">
        <span className="fenn-field-label">{formatMessage({ id: 'screen-led-cabinet-group-name' })}</span>
        <Input
          aria-label={formatMessage({ id: 'screen-led-cabinet-group-name' })}
          disabled={Boolean(obstacle)}
          value={name ?? first.name}
          onChange={({ target }) => setName(target.value)}
          onPressEnter={rename}
          onBlur={rename}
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

/** The model of the selected cabinets, and what else of the library they can become. */
function CabinetModelSection({ wall: { sn, shares, obstacle } }: { wall: OpenWall }) {
  const formatMessage = useFormatMessage();
  const cabinets = useTargetCabinets(shares);
  const [library, setLibrary] = useState<readonly OnDevice<CabinetLibraryEntry>[]>([]);
  useEffect(() => {
    let isCurrent = true;
    void getPacketList().then((reply) => isCurrent && isSuccess(reply) && setLibrary(reply.data ?? []));
    return () => {
      isCurrent = false;
    };
  }, []);
  if (cabinets.length === 0) return null;
  const models = [...new Set(cabinets.map(({ cabinetBaseInfo }) => cabinetBaseInfo.modelName))];
  const sizes = [...new Set(cabinets.map(({ width, height }) => `${width} × ${height}`))];

  async function changeModel(entry: OnDevice<CabinetLibraryEntry>): Promise<void> {
    const { width, height } = entry;
    if (entry.type === CabinetLibraryKind.VIRTUAL && width && height) {
      const reply = await postCabinetSize({ width, height, list: toCabinetTargets(cabinets) });
      if (!isSuccess(reply)) tellRefusal(sn, reply);
      return;
    }
    const space = await getCabinetBcpResidualSpace({ sn });
    if (isSuccess(space) && space.data < entry.size) {
      toast.error(formatMessage({ id: 'cabinet-pack-import-space-1' }));
      return;
    }
    const reply = await putCabinetBcpUpgrade({ ids: [entry.id] }, { sn });
    if (!isSuccess(reply)) tellRefusal(sn, reply);
  }

  const own = library.filter((entry) => entry.sn === sn);
  return (
    <FoldingSection titleId="screen-led-cabinet-type">
      <Select
        aria-label={formatMessage({ id: 'screen-led-cabinet-type' })}
        style={{ width: '100%' }}
        disabled={Boolean(obstacle)}
        value={null}
        placeholder={models.join(', ')}
        options={own.map(({ id, name, version }) => ({ value: id, label: `${name} ${version}`.trim() }))}
        onChange={(id) => {
          const entry = own.find((one) => one.id === id);
          if (entry) void changeModel(entry);
        }}
      />
      <div className="fenn-field-row">
        <span className="fenn-field-label">{formatMessage({ id: 'cabinet-size' })}</span>
        <output>{sizes.join(', ')}</output>
      </div>
    </FoldingSection>
  );
}
