import { useMemo, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SectionRows } from '../../../kit/form/SectionRows';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { type DraftSection, useDraft } from '../../../kit/form/useDraft';
import { withoutChange } from '../../../kit/form/withoutChange';
import { type ColourField, getColourFieldState, listColourOptions } from '../../device/capabilities/colourFeatures';
import { isInputConnector } from '../../device/connectors/connectorDirection';
import { findStreamPorts } from '../../device/connectors/streamPorts';
import { isInterfaceUsedByScreen } from '../../device/screenRules/isInterfaceUsedByScreen';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { keepDrafts } from '../../device/settings/keepDrafts';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import { findSdi12gBackupPartner } from '../../device/timing/sdiPartner';
import { TimingForm } from '../../device/timing/TimingForm';
import type { TimingChoice } from '../../device/timing/timingChoice';
import { ColorDepth, ColorSpace } from '../../foundation/enums/colour';
import { PortRole } from '../../foundation/enums/ports';
import { TimingSelect } from '../../foundation/enums/timing';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { mayReplacePicture } from '../sources/inputsOnAir';
import { readPullState } from './pullState';
import { SfpStreamForm } from './SfpStreamForm';
import { StreamFacts } from './StreamFacts';
import { type StreamSettings, saveStreamSettings } from './saveStreamSettings';
import { exportSdpFile } from './sdpFiles';
import {
  type AddressField,
  ANY_SENDER,
  findFlaws,
  readEndpoint,
  resetEndpoint,
  type StreamEndpoint,
} from './streamAddresses';

/** The video that an input receives over IP, or an output sends, through a main and a backup port. */
export function StreamTab({ record }: { record: DeviceInterface }) {
  const { sn } = record;
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList);
  // A screen on an output may stand in the way of a change, so the tab follows the screens.
  useDeviceSection(sn, DeviceStoreKey.screenList);
  const { main, backup } = useMemo(() => {
    const { mainInterface, backupInterface } = findStreamPorts(record, interfaces ?? []);
    return { main: { ...mainInterface, sn }, backup: backupInterface && { ...backupInterface, sn } };
  }, [record, interfaces, sn]);
  const obstacle = useDeviceObstacle(sn) ?? (main.disabledAttribute ? 'interface-locked' : undefined);
  const formatMessage = useFormatMessage();
  return (
    // The key begins the forms anew for another input, so that nothing typed for one is sent to the next.
    <div key={main.interfaceId} className="stream-tab">
      {isInputConnector(main) && <StreamFacts record={main} obstacle={obstacle} />}
      <FoldingSection titleId="device-attribute-edid-advanced" startsFolded>
        <StreamForm
          main={main}
          backup={backup}
          obstacle={obstacle}
          bar={isInterfaceUsedByScreen(sn, main.interfaceId) ? 'used-interface-disabled-tip' : undefined}
        />
        <KitButton data-sdp="export" onClick={() => void exportSdpFile(main)}>
          {formatMessage({ id: 'sdp-export' })}
        </KitButton>
      </FoldingSection>
    </div>
  );
}

interface StreamFormProps {
  main: DeviceInterface;
  backup: DeviceInterface | undefined;
  /** Why nothing can be changed now. */
  obstacle: MessageId | undefined;
  /** Why the timing and the colours have to stay. */
  bar: MessageId | undefined;
}

const roleOf = (index: number) => (index === 0 ? PortRole.main : PortRole.backup);

const left = keepDrafts<StreamSettings>();

/** The form for everything that a device cannot measure on the wire, and so has to be told. */
function StreamForm({ main, backup, obstacle, bar = obstacle }: StreamFormProps) {
  const { sn, interfaceId, streamInfo, presetTiming: timing } = main;
  const ports = backup ? [main, backup] : [main];
  const [flaws, setFlaws] = useState<Partial<Record<PortRole, readonly AddressField[]>>>({});
  const [isApplying, setApplying] = useState(false);
  const stored: StreamSettings = {
    endpoints: ports.map((port, index) => readEndpoint(port, roleOf(index))),
    colorSpace: streamInfo?.colorSpace || ColorSpace.RGB444,
    colorDepth: streamInfo?.colorDepth || ColorDepth.bit8,
    fileName: main.fileInfo?.fileName,
  };
  const formatMessage = useFormatMessage();
  const draft = useDraft(stored, `${sn} ${interfaceId}`, { apply: async () => false, keepEdits, left });
  const colours = useMemo(() => createColourSection(main, bar), [main, bar]);
  const interfaces = useMemo(() => {
    const partner = findSdi12gBackupPartner(main);
    return partner ? [main, partner] : [main];
  }, [main]);

  function change(role: PortRole, part: Partial<StreamEndpoint>): void {
    setFlaws((old) => ({ ...old, [role]: old[role]?.filter((field) => !(field in part)) }));
    void draft.setting.set(draft.things, ({ endpoints, ...others }) => ({
      ...others,
      endpoints: endpoints.map((one) => (one.role === role ? { ...one, ...part } : one)),
    }));
  }

  async function apply({ thumbTiming: wanted }: TimingChoice): Promise<boolean> {
    const { value } = draft.store.getState();
    const found = value.endpoints.map((endpoint) => [endpoint.role, findFlaws(endpoint)] as const);
    setFlaws(Object.fromEntries(found));
    if (found.some(([, fields]) => fields.length > 0)) return false;
    if (isInputConnector(main) && !(await mayReplacePicture('device-attribute-video', [main]))) return false;
    setApplying(true);
    const sent = completeSettings(value, main);
    void draft.setting.set(draft.things, (now) => (now === value ? sent : now));
    const isTaken = await saveStreamSettings(main, sent, wanted, backup);
    setApplying(false);
    if (isTaken && isInputConnector(main)) void readPullState(main);
    return isTaken;
  }

  return (
    <>
      {draft.value.endpoints.map((endpoint, index) => (
        <SfpStreamForm
          key={endpoint.role}
          endpoint={endpoint}
          flaws={flaws[endpoint.role] ?? []}
          disabled={obstacle !== undefined || isApplying}
          onChange={(part) => change(endpoint.role, part)}
          onReset={() => change(endpoint.role, resetEndpoint(ports[index] ?? main, endpoint.role))}
        />
      ))}
      <TimingForm
        isOfStream
        name={`${sn} ${interfaceId}`}
        stored={{
          timing,
          thumbTiming: readStreamTiming(main),
          select: TimingSelect.presetThumbTiming,
          fileName: main.fileInfo?.fileName,
        }}
        interfaces={interfaces}
        note={bar && bar !== obstacle ? formatMessage({ id: bar }) : undefined}
        obstacle={obstacle}
        bar={bar}
        apply={apply}
      >
        <SectionRows section={draft.toSection(colours)} things={draft.things} />
      </TimingForm>
    </>
  );
}

/**
 * Keeps what was edited beside what another console has set meanwhile. Each field of each port stands for itself. Only a
 * new file replaces it all, since that describes the whole stream.
 */
function keepEdits(stored: StreamSettings, edited: StreamSettings, before: StreamSettings): StreamSettings {
  if (stored.fileName && stored.fileName !== before.fileName) return stored;
  const endpoints = stored.endpoints.map((one, at) =>
    withoutChange(one, edited.endpoints[at] ?? one, before.endpoints[at] ?? one),
  );
  return { ...withoutChange(stored, edited, before), endpoints };
}

const FULL_HD = { width: 1920, height: 1080, frame: 60 };

/**
 * Gives the timing of a stream. One that the device has not been told yet has no size and no frame rate, and the form
 * would send it so together with a new address.
 */
export const readStreamTiming = ({ presetThumbTiming: timing }: Pick<DeviceInterface, 'presetThumbTiming'>) =>
  timing.width && timing.height && timing.frame ? timing : { ...timing, ...FULL_HD };

const NOT_CHOSEN = '--';

const STREAM_COLOURS = [
  { field: 'colorSpace', labelId: 'device-attribute-sampling', fallback: ColorSpace.RGB444 },
  { field: 'colorDepth', labelId: 'device-attribute-bitDepth', fallback: ColorDepth.bit8 },
] as const satisfies readonly { field: ColourField; labelId: MessageId; fallback: number }[];

const listOffered = (field: ColourField, record: DeviceInterface) =>
  listColourOptions(field, getColourFieldState(field, record, isInputConnector(record) ? 'input' : 'output'));

const isOffered = (field: ColourField, record: DeviceInterface, colour: number) =>
  listOffered(field, record).some(({ value }) => value === colour);

const createColourSection = (
  record: DeviceInterface,
  obstacle: MessageId | undefined,
): DraftSection<StreamSettings, MessageId> => ({
  titleId: 'device-attribute-color',
  fields: STREAM_COLOURS.map(({ field, labelId }) => ({
    kind: 'select',
    path: field,
    labelId,
    findObstacle: () => obstacle,
    options: () => listOffered(field, record),
    standIn: (value) => (isOffered(field, record, value[field]) ? value[field] : NOT_CHOSEN),
  })),
});

/**
 * A colour that is not on offer gives way to the one that the input has now, and a missing sender is any. Without a
 * signal the input has no colour, which comes as 0.
 */
export function completeSettings(settings: StreamSettings, record: DeviceInterface): StreamSettings {
  const known = STREAM_COLOURS.map(({ field, fallback }) => {
    const colour = settings[field];
    return [field, isOffered(field, record, colour) ? colour : record[field].actual || fallback];
  });
  const endpoints = settings.endpoints.map((endpoint) => ({ ...endpoint, srcIp: endpoint.srcIp || ANY_SENDER }));
  return { ...settings, ...Object.fromEntries(known), endpoints };
}
