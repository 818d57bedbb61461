/** Every control passes this attribute on to its outer element. */
export interface TesterIdProps {
  'data-tester-id'?: string;
}
