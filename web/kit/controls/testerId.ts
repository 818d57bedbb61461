/** The attribute by which tests find a control. Every control passes it on to its outer element. */
export interface TesterIdProps {
  'data-tester-id'?: string;
}
