import {
  CalendarCheck,
  ClipboardList,
  Construction,
  FolderKanban,
  Handshake,
  HardHat,
  Megaphone,
  Package,
  ReceiptText,
  Signature,
  Stamp,
  Truck,
  Wallet,
} from '@lucide/vue'
import type { Component } from 'vue'

const ICONS: Partial<Record<string, Component>> = {
  'icon-attendance': CalendarCheck,
  'icon-contract': Signature,
  'icon-form': ClipboardList,
  'icon-fund': Wallet,
  'icon-invoice': ReceiptText,
  'icon-labor': HardHat,
  'icon-machine': Truck,
  'icon-material': Package,
  'icon-notice': Megaphone,
  'icon-project': FolderKanban,
  'icon-seal': Stamp,
  // Of reports
  'icon-project-management': FolderKanban,
  'icon-labor-management': HardHat,
  'icon-material-management': Package,
  'icon-subcontract-management': Handshake,
  'icon-construction-management': Construction,
  'icon-fund-management': Wallet,
}

/** The server names an icon by a style class. Gives nothing for a class that is not listed here. */
export const iconNamed = (name = '') => ICONS[name]
