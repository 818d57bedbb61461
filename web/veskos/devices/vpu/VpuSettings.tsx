/** The cards of a device that lend their layer resources to others. */
export function VpuSettings({ sn }: { sn: string }) {
  return <section data-vpu={sn} />;
}
