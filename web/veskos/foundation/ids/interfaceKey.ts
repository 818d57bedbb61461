/** Gives the key of an interface. Interfaces are numbered per device, so the key consists of both numbers. */
export const bottomInterfaceKey = ({ sn, interfaceId }: { sn: string; interfaceId: number }) => `${sn}_${interfaceId}`;
