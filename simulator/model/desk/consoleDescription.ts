/*
 * Builds the feature description of the console as one XML text that holds several small XML
 * documents. Networks and lights come from the same defaults that the model uses elsewhere, so the
 * description cannot differ from them. The lights are written from the inside out: the values,
 * then each light, then the group of its type.
 */
import type { LightRecord } from '../../../web/veskos/foundation/types/consoleSettings';
import { DEFAULT_PORTS } from './consoleNetwork';
import { createDefaultLights } from './defaultLights';

const TIME_ZONES = ['UTC', 'Europe/London', 'Europe/Berlin', 'America/New_York', 'Asia/Shanghai', 'Asia/Seoul'];

/** The service's own feature description. Its defaults are the ones that the console starts with. */
export function describeConsole(): string {
  const networks = DEFAULT_PORTS.map(
    ({ ip, netmask, gateway }) =>
      `<Network DefaultIp="${ip}" DefaultNetMask="${netmask}" DefaultGateway="${gateway}"/>`,
  );
  // Each name here becomes the file name in the `path` of its document.
  const documents = {
    key: '<Keyboard Support="1"/>',
    light: `<Lights>${describeLights()}</Lights>`,
    network: `<Networks>${networks.join('')}</Networks>`,
    time: `<Timezones>${TIME_ZONES.map((zone) => `<Timezone Value="${zone}"/>`).join('')}</Timezones>`,
    timeCode: '<TimeCode Support="1"/>',
    vexhubScreen: '<Screens Support="1"/>',
    monitor: '<Monitors Support="1"/>',
  };
  const files = Object.entries(documents).map(
    ([kind, content]) =>
      `<File path="deviceconfig/public/${kind}.xml"><data><Vexhub><Device>${content}</Device></Vexhub></data></File>`,
  );
  return `<Files>${files.join('')}</Files>`;
}

function describeLights(): string {
  const lights = createDefaultLights();
  // The set names each type once, in the order of its first light, so lights of one type share a
  // group even if they are not neighbours in the list.
  const kinds = [...new Set(lights.map(({ lightType }) => lightType))].map((type) => {
    const members = lights.filter(({ lightType }) => lightType === type).map(describeLight);
    return `<Light LightType="${type}" Support="1">${members.join('')}</Light>`;
  });
  return kinds.join('');
}

function describeLight({ index, position, onOff, brightness, color }: LightRecord): string {
  // The names of the fields become elements: `{ OnOff: 1 }` gives `<OnOff Value="1"/>`. Therefore
  // the keys are written in the spelling of the XML, while those of the colour are used as they
  // are.
  const toValues = (values: object) =>
    Object.entries(values)
      .map(([name, value]) => `<${name} Value="${value}"/>`)
      .join('');
  const content = `${toValues({ OnOff: onOff, Brightness: brightness })}<Color>${toValues(color)}</Color>`;
  return `<LightOne Index="${index}" Position="${position}">${content}</LightOne>`;
}
