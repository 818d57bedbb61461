/*
 * Shows the inputs of several devices as foldable lists, with commands to share them or take them
 * back. The parent owns the unfolded device, the batch mode and the selection; the panel reports
 * changes through callbacks and keeps no state of its own. In batch mode the checkboxes feed the
 * selection and one button in the title bar acts on all of it, while otherwise each row has a
 * button that acts on its input at once. Both ways end in the same callback, which receives
 * interface ids grouped by device.
 */
import { Checkbox } from 'antd';
import { toggleEntry } from '../../../common/toggleEntry';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../kit/controls/iconFont';
import { StateMark } from '../../../kit/controls/smallControls';
import { describeSignal } from '../../device/connectors/describeSignal';
import { useEmptyText } from '../../device/hooks/useEmptyText';
import { countInterfacesWithSignal } from '../../device/link/linkChecks';
import { getInterfaceResolution, useLinkedInterfaces } from '../../device/link/linkedInterfaces';
import type { LinkSourceEntry } from '../../device/link/linkGroupStore';
import { getInterfaceSlotLabel } from '../../device/timing/connectorLabel';
import { LayerSourceType } from '../../foundation/enums/source';
import { colon } from '../../foundation/messages/colon';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { formatSize } from '../../foundation/utils/formatTiming';
import { SourcePicture } from '../../inputs/live/SourcePicture';

/**
 * Interface ids under the sn of their device. An id is looked up among the inputs of that device
 * alone, so the same number under two devices stands for two inputs.
 */
type Chosen = Readonly<Record<string, readonly number[]>>;

interface LinkSourcePanelProps {
  /** The kind of the listed inputs: shared ones can be taken back, and local ones can be shared. */
  kind: 'shared' | 'local';
  entries: readonly LinkSourceEntry[];
  /** The device that is unfolded. Only one is. */
  expandedSn: string | undefined;
  onExpand(sn: string | undefined): void;
  isBatch: boolean;
  onBatch(isOn: boolean): void;
  /**
   * May still name inputs that have left the list; the panel drops those before it counts or acts.
   */
  selected: Chosen;
  onSelect(sn: string, ids: readonly number[]): void;
  /** Why the chosen inputs cannot be shared. */
  obstacle?: string;
  /**
   * From the batch button this holds a key for each listed device, with an empty array where
   * nothing is ticked. From a row button it holds one device with one id.
   */
  onAct(chosen: Chosen): void;
}

/**
 * Message ids for each kind. The row buttons use the same "act" text as the batch button, so both
 * name the command alike.
 */
const TEXTS = {
  shared: { title: 'device.source.global', batch: 'device-source-batch-delete', act: 'common-unbind' },
  local: { title: 'link-local-sources', batch: 'device-source-batch-add', act: 'device-source-global-add' },
} as const;

export function LinkSourcePanel(props: LinkSourcePanelProps) {
  const { kind, entries, isBatch, onBatch, selected, obstacle, onAct } = props;
  const formatMessage = useFormatMessage();
  const texts = TEXTS[kind];
  const count = entries.flatMap(({ inputs }) => inputs).length;
  // Narrows the selection to inputs that are still listed. With selected { A: [1, 2, 9] } and
  // inputs 1 and 2 on A, this gives { A: [1, 2] }, and the button shows (2). Without this step,
  // input 9 would be counted and handed to onAct although no row shows it.
  const chosen = Object.fromEntries(
    entries.map(({ sn, inputs }) => [
      sn,
      (selected[sn] ?? []).filter((id) => inputs.some(({ interfaceId }) => interfaceId === id)),
    ]),
  );
  const chosenCount = Object.values(chosen).flat().length;
  const tools = isBatch ? (
    <>
      <KitButton size="small" onClick={() => onBatch(false)}>
        {formatMessage({ id: 'common-action-cancel' })}
      </KitButton>
      <KitButton
        size="small"
        type="primary"
        data-command={kind === 'shared' ? 'withdraw' : 'share'}
        disabled={chosenCount === 0 || Boolean(obstacle)}
        title={obstacle}
        onClick={() => onAct(chosen)}
      >
        {formatMessage({ id: texts.act })} ({chosenCount})
      </KitButton>
    </>
  ) : (
    <KitButton size="small" data-command={`batch-${kind}`} disabled={count === 0} onClick={() => onBatch(true)}>
      {formatMessage({ id: texts.batch })}
    </KitButton>
  );
  return (
    <PanelSection
      className={`link-sources ${kind}`}
      title={formatMessage({ id: texts.title })}
      note={count || ''}
      tools={tools}
    >
      {obstacle && (
        <p className="obstacle" role="alert">
          {obstacle}
        </p>
      )}
      <div className="devices">
        {entries.map((entry) => (
          <DeviceSources key={entry.sn} {...props} {...entry} chosen={chosen[entry.sn] ?? []} />
        ))}
      </div>
    </PanelSection>
  );
}

interface DeviceSourcesProps extends LinkSourcePanelProps, LinkSourceEntry {
  chosen: readonly number[];
}

/**
 * One device with its foldable list. It gets the panel's props, the fields of its entry and its
 * own part of the cleaned selection. Ticks are worked out from that part, so the next change also
 * rids the parent's selection of ids that are gone.
 */
function DeviceSources(props: DeviceSourcesProps) {
  const { sn, kind, inputs, expandedSn, onExpand, isBatch, chosen, onSelect, onAct } = props;
  const formatMessage = useFormatMessage();
  const describeEmpty = useEmptyText([sn]);
  // Until the base info of the device is there, its sn serves as the name.
  const name = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.deviceName ?? sn);
  // The hook has to run on each render, whatever the kind, so the kind decides its argument and
  // not whether it is called.
  const received = useLinkedInterfaces(kind === 'shared' ? sn : undefined);
  const isOpen = expandedSn === sn;
  const ids = inputs.map(({ interfaceId }) => interfaceId);
  // Hands over the whole new list for this device and not just the id that changed; onSelect
  // replaces what was chosen on it.
  const toggle = (id: number) => onSelect(sn, toggleEntry(chosen, id));
  return (
    <section data-device={sn} aria-label={name}>
      <header>
        <button
          type="button"
          className="list-row ellipsis"
          aria-expanded={isOpen}
          onClick={() => onExpand(isOpen ? undefined : sn)}
        >
          <KitIcon type={isOpen ? 'icon-arrow-down-s-line' : 'icon-arrow-right-s-line'} /> {name}{' '}
          <span className="quiet">
            {formatMessage({ id: 'link-signals' }, { count: countInterfacesWithSignal(inputs), all: inputs.length })}
          </span>
        </button>
        {isBatch && isOpen && ids.length > 0 && (
          <KitButton
            type="text"
            size="small"
            onClick={() =>
              onSelect(
                sn,
                ids.filter((id) => !chosen.includes(id)),
              )
            }
          >
            {formatMessage({ id: 'link-shared-invert-select' })}
          </KitButton>
        )}
      </header>
      {isOpen && (
        <ul>
          {inputs.length === 0 && <li className="quiet none">{describeEmpty('device-source-empty')}</li>}
          {inputs.map((input) => (
            <li key={input.interfaceId} data-source={input.general.name}>
              {isBatch && (
                <Checkbox
                  aria-label={input.general.name}
                  checked={chosen.includes(input.interfaceId)}
                  onChange={() => toggle(input.interfaceId)}
                />
              )}
              <SourceFacts input={input} sn={sn} />
              {!isBatch && (
                <IconButton
                  size="small"
                  icon={kind === 'shared' ? 'icon-close-line' : 'icon-add-line'}
                  label={`${formatMessage({ id: TEXTS[kind].act })}${colon()}${input.general.name}`}
                  onClick={() => {
                    // The selection goes to the parent first, so that it matches the input being
                    // acted on. The ids are still passed to onAct directly, because the selected
                    // prop does not change before the next render.
                    onSelect(sn, [input.interfaceId]);
                    onAct({ [sn]: [input.interfaceId] });
                  }}
                />
              )}
            </li>
          ))}
          {received.length > 0 && <li className="group-title">{formatMessage({ id: 'link-received' })}</li>}
          {received.map((input) => (
            <li key={input.interfaceId} data-received={input.general.name}>
              <SourceFacts input={input} sn={sn} />
            </li>
          ))}
        </ul>
      )}
    </section>
  );
}

/**
 * Picture, name and state of one input, used for the device's own inputs and for received ones.
 * The state line starts with the alias, or with the slot label if there is none. The size follows
 * only when the signal is good and a size is known; otherwise the signal's text takes its place.
 * Empty parts are left out, so no separator is left dangling.
 */
function SourceFacts({ input, sn }: { input: InterfaceRecord; sn: string }) {
  const formatMessage = useFormatMessage();
  const { tone, textId } = describeSignal(input);
  // The line ends before the size, and not within it.
  const size = formatSize(getInterfaceResolution(input) ?? {}).replaceAll(' ', '\u00a0');
  const { name } = input.general;
  return (
    <>
      <span className="picture">
        <SourcePicture sn={sn} sourceType={LayerSourceType.input} sourceId={input.interfaceId} />
      </span>
      <span className="facts">
        <strong className="ellipsis" title={name}>
          {name}
        </strong>
        <StateMark tone={tone}>
          {[
            input.auxiliaryInfo.alias || getInterfaceSlotLabel(sn, input.interfaceId),
            (tone === 'good' && size) || formatMessage({ id: textId }),
          ]
            .filter(Boolean)
            .join(' · ')}
        </StateMark>
      </span>
    </>
  );
}
