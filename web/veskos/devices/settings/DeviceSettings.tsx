/** The settings of a device as a whole. */
export function DeviceSettings({ sn }: { sn: string }) {
  return <section data-device-settings={sn} />;
}
