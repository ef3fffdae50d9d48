// What the back end says while a command travels to a lock or meter over Bluetooth. Frames are hex text.

export interface CommandExtra {
  /** The ids under which a device is known until it is bound. */
  preLockId?: string
  preGatewayId?: string
  deviceId?: string
  isActivated?: number
  /** Of a card, fingerprint or face that the lock has just learnt. */
  keyId?: string
  /** 1 once the device has joined the network. */
  isCompleted?: number
}

export interface GeneratedCommand {
  traceId?: string
  /** The first frame; empty when there is nothing to transfer. */
  content?: string
  extraParam?: CommandExtra
}

/** The next frame, or the end of the command, or neither while the device has more to say. */
export interface RelayReply {
  cmdContent?: string
  traceId?: string
  cmdScene?: number
  /** 0: it failed. */
  cmdResult?: number
  extraParam?: CommandExtra
}
