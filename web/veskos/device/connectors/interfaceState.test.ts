import { expect, it } from 'vitest';
import { RATIO_SCALE } from '../../api/contract/fields';
import { DanteMode, DanteNetCapability } from '../../foundation/enums/audio';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { InterfaceCategory } from '../../foundation/enums/interface';
import { PortLinkState, PortWorkMode } from '../../foundation/enums/ports';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { getCroppedInterfaceThumbSize, getInterfaceThumbSize, isDanteSwitchCopy } from './interfaceState';
import { getPortLinkState } from './linkStates';

it.each([
  [1280, 50, 1280],
  [1280, 0, 1920],
  [0, 50, 1920],
])('with a signal %i wide at %i Hz the picture is %i wide', (width, frame, shownWidth) => {
  const input = {
    actualThumbTiming: { width, height: 720, frame },
    presetThumbTiming: { width: 1920, height: 1080 },
  } as InterfaceRecord;
  expect(getInterfaceThumbSize(input).width).toBe(shownWidth);
});

it('the size of a crop is its share of the whole picture', () => {
  const presetThumbTiming = { width: 1920, height: 1080 } as InterfaceRecord['presetThumbTiming'];
  const crop = { xRatio: 0, yRatio: 0, widthRatio: RATIO_SCALE / 2, heightRatio: RATIO_SCALE / 4 };
  expect(getCroppedInterfaceThumbSize({ presetThumbTiming, cropInfo: { crop } })).toMatchObject({
    width: 960,
    height: 270,
  });
  expect(getCroppedInterfaceThumbSize({ presetThumbTiming })).toMatchObject({ width: 1920, height: 1080 });
});

const switchedPort = {
  interfaceType: InterfaceCategory.dante,
  workMode: ConnectorBackupRole.copy,
  danteMode: DanteMode.switch,
  netCapability: DanteNetCapability.support,
};

it.each([
  [{}, true],
  [{ interfaceType: InterfaceCategory.Audio }, false],
  [{ workMode: ConnectorBackupRole.main }, false],
  [{ danteMode: DanteMode.redundancy }, false],
  [{ netCapability: DanteNetCapability.unsupported }, false],
])('a switched Dante port with %j repeats its twin: %s', (difference, isCopy) => {
  const { interfaceType, workMode, ...danteInfo } = { ...switchedPort, ...difference };
  const port = { auxiliaryInfo: { connectorInfo: { interfaceType, workMode } } } as InterfaceRecord;
  expect(isDanteSwitchCopy(port, danteInfo)).toBe(isCopy);
});

it.each([
  [PortWorkMode.Copy, PortLinkState.linkBackup, PortLinkState.linkCopy],
  [PortWorkMode.Copy, PortLinkState.linkCopy, PortLinkState.linkCopy],
  [PortWorkMode.BackUp, PortLinkState.nolink, PortLinkState.noLinkBackup],
  [PortWorkMode.none, PortLinkState.link, PortLinkState.link],
])('a port in mode %i with link state %i shows %i', (workMode, linkState, shown) => {
  expect(getPortLinkState({ workMode, linkState })).toBe(shown);
});
