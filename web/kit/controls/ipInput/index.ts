export { InputIp, type InputIpHandle, type InputIpProps } from './InputIp';
export { IpType } from './octets';
