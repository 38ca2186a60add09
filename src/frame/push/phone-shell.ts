/** The push plug-in of the phone app around the client, as far as the client uses it. */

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

/** Absent in a plain browser. */
export const shellPush = () => window.Capacitor?.Plugins?.PushNotifications
