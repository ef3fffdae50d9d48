/** How far the phone's clock is behind the gateway's, as far as that has shown. */
let lag = 0

export const gatewayNow = (): number => Date.now() + lag
export const setGatewayNow = (now: number) => (lag = now - Date.now())
