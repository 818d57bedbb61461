/** The node id of a device whose record has no `nodeId`. A node id of 0 is a real one. */
export const DEFAULT_NODE_ID = 1;
