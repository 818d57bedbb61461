import { SectionRows } from '../../../kit/form/SectionRows';
import { SettingSection } from '../../../kit/form/SettingSection';
import { getConnectorTypeName } from '../../device/timing/connectorLabel';
import { sdiColourDepthSection, sdiColourSpaceSection } from '../../device/timing/sdiColour';
import { BoardModelId } from '../../foundation/enums/device';
import { InterfaceType } from '../../foundation/enums/interface';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { listHdcpOptions, outputHdcpSection } from '../settings/outputHdcp';
import { useScreenOutputs } from '../timing/useScreenOutputs';

/** The colours of the SDI connectors that send a screen's picture from a card for IP streams. */
export function SdiColourSection({ screen }: { screen: ScreenRecord }) {
  const { interfaces, partners } = useScreenOutputs(screen);
  const own = interfaces.filter(
    ({ type, modelId }) => type === InterfaceType.SDI_12G && modelId === BoardModelId._31045,
  );
  const connectors = [...own, ...partners];
  return (
    <SettingSection section={sdiColourSpaceSection} things={connectors}>
      <SectionRows section={sdiColourDepthSection} things={connectors} />
    </SettingSection>
  );
}

/** The copy protection of a screen's picture, for each type of connector that has any. */
export function OutputHdcpSection({ screen }: { screen: ScreenRecord }) {
  const { interfaces } = useScreenOutputs(screen);
  const protectable = interfaces.filter((record) => listHdcpOptions(record).length > 0);
  const types = [...new Set(protectable.map(({ type }) => type))];
  return types.map((type) => (
    <SettingSection
      key={type}
      section={outputHdcpSection}
      things={protectable.filter((record) => record.type === type)}
    >
      {types.length > 1 && <p className="timing-note">{getConnectorTypeName(type)}</p>}
    </SettingSection>
  ));
}
