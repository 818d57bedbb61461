import { ModelId } from '../../../web/veskos/foundation/enums/device';

/** By path below "deviceconfig/": what stands inside the document's `Device`. */
type Documents = Record<string, string>;

const LARGE_PROCESSOR: Documents = {
  'device/echovideo.xml': '<EchoVideos Support="1"/>',
  'device/feature.xml': `
    <SourceBackup Support="1"/>
    <Features>
      <Device><VPU Support="0"/><FanMode Support="1" Value="2"/></Device>
      <Layer><Still Support="1"/></Layer>
      <Screen><Sort Support="0"/></Screen>
      <InterfaceLocation Support="1"/><DeviceBeacon Support="1"/>
    </Features>`,
  'device/screen_2.xml': `
    <Screens><Screen>
      <DeviceModes Support="1" Editable="1"><DeviceMode Value="1">
        <PGMEdit Support="1"/><LayerTypes><LayerType Value="2"/><LayerType Value="16"/></LayerTypes>
      </DeviceMode></DeviceModes>
      <SourceList Support="1"><Enum>2</Enum><Enum>8</Enum></SourceList>
    </Screen></Screens>`,
};

const ALL_IN_ONE_BOX: Documents = {
  'device/echovideo.xml': '<EchoVideos Support="1"/>',
  'device/feature.xml': `
    <SourceBackup Support="1"/>
    <Features>
      <Device><TopologyRouteMode Support="1"/></Device>
      <Layer><Still Support="0"/></Layer>
      <Screen><Sort Support="0"/></Screen>
      <DeviceBeacon Support="1"/>
    </Features>`,
  'device/screen_32.xml': `
    <Screens><Screen>
      <DeviceModes Support="1" Editable="1"><DeviceMode Value="4">
        <PGMEdit Support="1"/><LayerTypes><LayerType Value="2"/></LayerTypes>
      </DeviceMode></DeviceModes>
      <SourceList Support="1"><Enum>2</Enum><Enum>8</Enum></SourceList>
    </Screen></Screens>`,
};

const SMALL_DEVICE: Documents = {
  'device/feature.xml': '<PageSave Support="1"/><SaveSceneSync Support="1"/>',
  'device/echovideo.xml': '<EchoVideos Support="0"/>',
};

/** The console takes a listing only when it holds at least two files. */
export const FEATURE_LISTINGS: Partial<Record<ModelId, string>> = {
  [ModelId.Fyrn3]: toListing(LARGE_PROCESSOR, ' ConnectorPluginMode="1"'),
  [ModelId.Yorv2]: toListing(ALL_IN_ONE_BOX, ' ConnectorPluginMode="0"'),
  [ModelId.OrlanMini]: toListing(SMALL_DEVICE, ''),
};

function toListing(documents: Documents, featureAttributes: string): string {
  const files = Object.entries(documents).map(([path, content]) => {
    const device = `<Device${path === 'device/feature.xml' ? featureAttributes : ''}>${content}</Device>`;
    return `<File path="deviceconfig/${path}"><data><Vexhub>${device}</Vexhub></data></File>`;
  });
  return `<Files>${files.join('')}</Files>`;
}
