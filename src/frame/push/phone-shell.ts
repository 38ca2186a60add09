// The part of the phone app's push plug-in that the client uses.

interface Permission {
  receive: string
}

export interface ShellPushEvents {
  registration: { value: string }
  registrationError: { error: string }
  pushNotificationReceived: unknown
  pushNotificationActionPerformed: { actionId: string; inputValue?: string }
}

export interface ShellPush {
  checkPermissions(): Promise<Permission>
  requestPermissions(): Promise<Permission>
  register(): Promise<void>
  addListener<Name extends keyof ShellPushEvents>(
    name: Name,
    listener: (event: ShellPushEvents[Name]) => void,
  ): Promise<unknown>
  getDeliveredNotifications(): Promise<unknown>
}

declare global {
  interface Window {
    Capacitor?: { Plugins?: { PushNotifications?: ShellPush } }
  }
}

/** Returns the plug-in, or undefined in a browser. */
export const shellPush = () => window.Capacitor?.Plugins?.PushNotifications
