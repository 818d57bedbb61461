import { ConfigProvider } from 'antd';
import { type ReactNode, useContext, useMemo } from 'react';
import { type KitComponentConfig, KitComponentConfigContext } from '../componentConfig';

/** Sets the controls of one region. What is left out stays as the enclosing region has it. */
export function KitComponentConfigProvider({ children, ...own }: KitComponentConfig & { children?: ReactNode }) {
  const outer = useContext(KitComponentConfigContext);
  const { size = outer.size, inputByte = outer.inputByte, transparentHidden = outer.transparentHidden } = own;
  const config = useMemo(() => ({ size, inputByte, transparentHidden }), [size, inputByte, transparentHidden]);
  return (
    <KitComponentConfigContext value={config}>
      <ConfigProvider componentSize={size ?? 'middle'}>{children}</ConfigProvider>
    </KitComponentConfigContext>
  );
}
