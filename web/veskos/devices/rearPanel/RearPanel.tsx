/** The back of a device, with its cards and connectors as they are plugged in. */
export function RearPanel({ sn }: { sn: string }) {
  return <section data-rear-panel={sn} />;
}
