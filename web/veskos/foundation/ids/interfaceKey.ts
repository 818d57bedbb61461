/** Interfaces are numbered per device, so only both together name one. */
export const bottomInterfaceKey = ({ sn, interfaceId }: { sn: string; interfaceId: number }) => `${sn}_${interfaceId}`;
