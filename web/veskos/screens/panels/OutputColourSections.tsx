import { type ReactNode, useMemo } from 'react';
import { SectionRows } from '../../../kit/form/SectionRows';
import { FoldingSection } from '../../../kit/form/SettingSection';
import type { Section } from '../../../kit/form/section';
import { lastingOn } from '../../api/stores/terms';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { connectorColourSection, isColourPossible } from '../../device/timing/connectorColour';
import { getConnectorTypeName } from '../../device/timing/connectorLabel';
import { BoardModelId } from '../../foundation/enums/device';
import { InterfaceType } from '../../foundation/enums/interface';
import type { MessageId } from '../../foundation/messages/lookup';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import type { PresetAndActual } from '../../foundation/types/signalColour';
import { joinWithDividers } from '../../foundation/ui/joinWithDividers';
import { listHdcpOptions, outputHdcpSection } from '../settings/outputHdcp';
import { readScreen } from '../stores/screenStore';
import { mayRecolour } from '../timing/mayInterrupt';
import { readScreenOutputs, useScreenOutputs } from '../timing/useScreenOutputs';

interface ConnectorSectionProps {
  titleId: MessageId;
  connectors: readonly DeviceInterface[];
  children(connectors: readonly DeviceInterface[]): ReactNode;
}

/** A section for the connectors of one type. The type is only named when there are several. */
function ConnectorSection({ titleId, connectors, children }: ConnectorSectionProps) {
  const types = [...new Set(connectors.map(({ type }) => type))];
  if (types.length === 0) return null;
  const groups = types.map((type) => (
    <div key={type} className="connector-settings">
      {types.length > 1 && <p className="timing-note">{getConnectorTypeName(type)}</p>}
      {children(connectors.filter((record) => record.type === type))}
    </div>
  ));
  return <FoldingSection titleId={titleId}>{joinWithDividers(groups)}</FoldingSection>;
}

const COLOURS = (['colorSpace', 'colorDepth'] as const).map((field) => ({
  table: connectorColourSection(field, 'output'),
  isPossible: (connector: DeviceInterface, { preset }: PresetAndActual<number>) =>
    isColourPossible(connector, field, preset),
}));

/**
 * Has a section ask before its changes while the audience sees the screen. It asks last, since a change that is not
 * possible needs no question.
 */
const withQuestion = <Value,>(
  { setting, ...table }: Section<DeviceInterface, Value, MessageId>,
  screen: ScreenRecord,
  isPossible: (connector: DeviceInterface, value: Value) => boolean | Promise<boolean> = () => true,
): Section<DeviceInterface, Value, MessageId> => ({
  ...table,
  setting: {
    ...setting,
    async set(connectors, change) {
      const isOpen = lastingOn(connectors.map(({ sn }) => sn));
      const verdicts = await Promise.all(connectors.map((one) => isPossible(one, change(setting.read(one), one))));
      // In the next project the same connectors may send another screen.
      if (verdicts.includes(false) || !isOpen()) return false;
      if (!(await mayRecolour(readScreen(screen.guid) ?? screen, table.titleId))) return false;
      const now = readScreen(screen.guid);
      if (!now) return false;
      // The answer is for this screen alone. Another one may have got some of its connectors meanwhile.
      const { interfaces, partners } = readScreenOutputs(now);
      const own = new Set([...interfaces, ...partners].map(setting.nameOf));
      return setting.set(
        connectors.filter((one) => own.has(setting.nameOf(one))),
        change,
      );
    },
  },
});

interface ColourRowsProps {
  screen: ScreenRecord;
  connectors: readonly DeviceInterface[];
}

function ColourRows({ screen, connectors }: ColourRowsProps) {
  const sections = useMemo(
    () => COLOURS.map(({ table, isPossible }) => withQuestion(table, screen, isPossible)),
    [screen],
  );
  return sections.map((table) => <SectionRows key={table.titleId} section={table} things={connectors} />);
}

/** The colours of the SDI connectors that send a screen's picture from a card for IP streams. */
export function SdiColourSection({ screen }: { screen: ScreenRecord }) {
  const { interfaces, partners } = useScreenOutputs(screen);
  const own = interfaces.filter(
    ({ type, modelId }) => type === InterfaceType.SDI_12G && modelId === BoardModelId._31045,
  );
  return (
    <ConnectorSection titleId="sdi-colour" connectors={[...own, ...partners]}>
      {(connectors) => <ColourRows screen={screen} connectors={connectors} />}
    </ConnectorSection>
  );
}

/** The colours of a screen on a card that has them by connector, in place of those of the whole screen. */
export function ConnectorColourSection({ screen }: { screen: ScreenRecord }) {
  const { interfaces } = useScreenOutputs(screen);
  return (
    <ConnectorSection titleId="screen-attr-output-param-setting" connectors={interfaces}>
      {(connectors) => <ColourRows screen={screen} connectors={connectors} />}
    </ConnectorSection>
  );
}

/** The copy protection of a screen's picture, for each type of connector that has any. */
export function OutputHdcpSection({ screen }: { screen: ScreenRecord }) {
  const { interfaces } = useScreenOutputs(screen);
  const section = useMemo(() => withQuestion(outputHdcpSection, screen), [screen]);
  return (
    <ConnectorSection
      titleId="device-interface-hdcp-output"
      connectors={interfaces.filter((record) => listHdcpOptions(record).length > 0)}
    >
      {(connectors) => <SectionRows section={section} things={connectors} />}
    </ConnectorSection>
  );
}
