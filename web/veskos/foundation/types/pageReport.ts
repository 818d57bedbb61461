/** A device report in the form that the page's handlers get. Its data is not checked. */
export interface PageReport<Data = unknown> {
  tag?: number;
  protocolHeader?: { sn?: string; seq?: number; source?: string };
  protocolData?: Data;
  /** When it came, by the clock of the system. A busy page follows it later. */
  sentAtMs?: number;
}
