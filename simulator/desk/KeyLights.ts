import { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import type { KeyBizState } from '../../web/veskos/foundation/types/deskKeys';
import type { Report } from '../model/command';
import { listCuesOnKeys } from '../model/desk/keys/cueKeys';
import { readKeyStates } from '../model/desk/keys/keyStates';
import { findActiveConfig, readPanel } from '../model/desk/keys/panel';
import { withWholeSnapshot } from '../model/desk/keys/withWholeSnapshot';
import type { Desk } from '../model/desk/sections';
import type { ServiceState } from '../model/state';
import { UNASKED } from '../model/transact';
import type { SimulatedService } from '../SimulatedService';

interface ToldKeys {
  /** What makes the desk tell all keys anew when it changes. */
  round: unknown[];
  states: Map<number, string>;
}

/** Reports what the keys of each desk show: all of them to whoever connects, and afterwards those that change. */
export class KeyLights {
  /** What was told, by the small console's serial number. The service's own desk has the empty one. */
  private readonly told = new Map<string, ToldKeys>();

  constructor(private readonly service: SimulatedService) {
    for (const [sn, desk] of listDesks(service.state)) this.findNews(sn, desk);
    service.watch((state, before) => {
      const haveCuesChanged = state.cueKeys !== before.cueKeys || state.mediaServers !== before.mediaServers;
      if (state.desk === before.desk && state.devices === before.devices && !haveCuesChanged) return;
      // A small console that was away is missing here, and so gets all keys.
      const desksBefore = new Map(listDesks(before));
      for (const [sn, desk] of listDesks(state)) {
        const isChanged = desk !== desksBefore.get(sn) || (sn === '' && haveCuesChanged);
        if (isChanged || findSwitcher(state, sn) !== findSwitcher(before, sn)) this.tell(sn, this.findNews(sn, desk));
      }
    });
  }

  greet(): Report[] {
    return listDesks(this.service.state).map(([sn, desk]) => ({
      tag: DeviceReportTag.keysStateTag,
      header: { sn, ...UNASKED },
      body: this.readKeys(sn, desk),
    }));
  }

  private readKeys(sn: string, desk: Desk): KeyBizState[] {
    const { state } = this.service;
    return readKeyStates(withWholeSnapshot(desk, state.devices), sn === '' ? listCuesOnKeys(state) : undefined);
  }

  private tell(sn: string, states: KeyBizState[]): void {
    if (states.length === 0) return;
    this.service.happen(({ report, getDevice }) =>
      report(sn ? getDevice(sn) : null, DeviceReportTag.keysStateTag, states),
    );
  }

  private findNews(sn: string, desk: Desk): KeyBizState[] {
    const round = [findActiveConfig(desk), readPanel(desk).roundCount];
    const before = this.told.get(sn);
    const isNewRound = !before || before.round.some((part, place) => part !== round[place]);
    const states = this.readKeys(sn, desk);
    const texts = new Map(states.map((state) => [state.key, JSON.stringify(state)]));
    this.told.set(sn, { round, states: texts });
    return isNewRound ? states : states.filter(({ key }) => texts.get(key) !== before.states.get(key));
  }
}

/** The switcher whose sources and presets a small console shows. No snapshot repeats these for the console. */
const findSwitcher = ({ devices }: ServiceState, miniSn: string) =>
  devices[devices[miniSn]?.miniBinding?.switcherSn ?? ''];

const listDesks = ({ desk, devices }: ServiceState): [sn: string, desk: Desk][] => [
  ['', desk],
  ...Object.values(devices).flatMap(({ baseInfo, desk: own }): [string, Desk][] =>
    own && baseInfo.online ? [[baseInfo.sn, own]] : [],
  ),
];
