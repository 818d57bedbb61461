import { Checkbox, Radio, Tree, type TreeDataNode } from 'antd';
import type { ReactNode } from 'react';
import { isSharedParam, type ParamNode } from '../../device/presets/paramTree';
import { loadsToPreview } from '../../device/presets/presetRequests';
import { DeviceType } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { PresetLoadType } from '../../foundation/enums/presets';
import type { MessageId } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useEditorStore } from '../../layers/layerEditorStore';
import type { PresetForm } from '../save/presetCreateParams';
import { chooseScreens, isSavable, listLayerChoices, listOmitted, listParamChoices } from '../save/presetForm';
import { devicesOf, findScreens } from '../switching/switchTargets';

interface PresetContentFieldsProps {
  form: PresetForm;
  onChange(fields: Partial<PresetForm>): void;
}

/** What a preset is to hold. Only switchers offer more than the choice of screens. */
export function PresetContentFields({ form, onChange }: PresetContentFieldsProps) {
  const formatMessage = useFormatMessage();
  const screens = useEditorStore(({ screenListModel }) => screenListModel).filter(isSavable);
  const devices = devicesOf(findScreens(form.screens)).map(readDeviceBaseInfo);
  const isRelative = form.loadType === PresetLoadType.relative;
  const layers = isRelative ? listLayerChoices(form) : [];
  const params = listParamChoices(form);
  const omitted = listOmitted(form).map(({ value }) => value);
  const option = <Value,>(value: Value, id: MessageId) => ({ value, label: formatMessage({ id }) });

  return (
    <>
      <Group titleId="screen-list">
        <Checkbox.Group
          className="ticks"
          options={screens.map(({ guid, name }) => ({
            value: guid,
            label: <span title={name}>{name}</span>,
          }))}
          value={[...form.screens]}
          onChange={(guids) => onChange(chooseScreens(form, guids))}
        />
      </Group>
      {devices.some((device) => device?.type === DeviceType.switch) && (
        <>
          <Group titleId="preset-modal-content">
            {devices.some(loadsToPreview) && (
              <Radio.Group
                options={[option(RegionFlag.PVW, 'preset-save-pvw'), option(RegionFlag.PGM, 'preset-save-pgm')]}
                value={form.sourceRegion}
                onChange={({ target }) => onChange({ sourceRegion: target.value })}
              />
            )}
            <Radio.Group
              options={[
                option(PresetLoadType.absolute, 'preset-absolute'),
                option(PresetLoadType.relative, 'preset-relative'),
              ]}
              value={form.loadType}
              onChange={({ target }) => onChange({ loadType: target.value })}
            />
            <span className="quiet">
              {formatMessage({ id: isRelative ? 'preset-relative-tip' : 'preset-absolute-tip' })}
            </span>
            {layers.length > 0 && (
              <Checkbox.Group
                className="ticks"
                options={layers.map(({ value, label }) => ({ value, label: <span title={label}>{label}</span> }))}
                value={layers.flatMap(({ value }) => (omitted.includes(value) ? [] : value))}
                onChange={(kept) => onChange({ omittedLayers: layers.filter(({ value }) => !kept.includes(value)) })}
              />
            )}
          </Group>
          <Group titleId="preset-save-also">
            <Checkbox.Group<PresetForm['effectValue'][number]>
              className="ticks"
              options={[option('effect', 'preset-switch'), option('time', 'preset-switch-time')]}
              value={[...form.effectValue]}
              onChange={(effectValue) => onChange({ effectValue })}
            />
          </Group>
        </>
      )}
      {params.length > 0 && (
        <Group titleId="preset-save-params">
          <ParamTree params={params} omitted={form.omittedParams} onChange={onChange} />
        </Group>
      )}
    </>
  );
}

interface ParamTreeProps {
  params: ParamNode[];
  omitted: readonly string[];
  onChange(fields: Pick<PresetForm, 'omittedParams'>): void;
}

/** An option counts as chosen when all below it are. */
function ParamTree({ params, omitted, onChange }: ParamTreeProps) {
  const formatMessage = useFormatMessage();
  const toTreeData = (nodes: ParamNode[]): TreeDataNode[] =>
    nodes.map(({ value, description, children }) => ({
      key: value,
      title: formatMessage({ id: description as MessageId }) || description,
      children: toTreeData(children),
    }));
  const listNodes = (nodes: ParamNode[]): ParamNode[] => nodes.flatMap((node) => [node, ...listNodes(node.children)]);
  const nodes = listNodes(params);
  const held = nodes.filter(({ value }) => !omitted.includes(value));
  return (
    <>
      <Tree
        className="preset-params"
        checkable
        selectable={false}
        treeData={toTreeData(params)}
        checkedKeys={held.map(({ value }) => value)}
        onCheck={(_, { checkedNodes }) => {
          const kept = checkedNodes.map(({ key }) => key);
          onChange({ omittedParams: nodes.map(({ value }) => value).filter((value) => !kept.includes(value)) });
        }}
      />
      {held.some(isSharedParam) && <span className="quiet">{formatMessage({ id: 'preset-save-shared-tip' })}</span>}
    </>
  );
}

function Group({ titleId, children }: { titleId: MessageId; children: ReactNode }) {
  const formatMessage = useFormatMessage();
  return (
    <fieldset className="preset-fields">
      <legend>{formatMessage({ id: titleId })}</legend>
      {children}
    </fieldset>
  );
}
