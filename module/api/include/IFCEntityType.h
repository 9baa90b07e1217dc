// The entity types of IFC2x3, numbered in the order of their upper-case names.
//
//   if (product.isType(IFCEntityType::IfcWall)) ++walls;
//
// The numbers are part of the interface: inserting a name would shift all later ones.
#pragma once

#include "QuorbinApi.h"

// The list of entity types, for the enumeration and for the names passed to the toolkit.
// clang-format off
#define QUORBIN_IFC_ENTITY_TYPES(X)                                                                          \
    X(2DCompositeCurve) X(ActionRequest) X(Actor) X(ActorRole) X(ActuatorType) X(Address)                    \
    X(AirTerminalBoxType) X(AirTerminalType) X(AirToAirHeatRecoveryType) X(AlarmType) X(AngularDimension)    \
    X(Annotation) X(AnnotationCurveOccurrence) X(AnnotationFillArea) X(AnnotationFillAreaOccurrence)         \
    X(AnnotationOccurrence) X(AnnotationSurface) X(AnnotationSurfaceOccurrence)                              \
    X(AnnotationSymbolOccurrence) X(AnnotationTextOccurrence) X(Application) X(AppliedValue)                 \
    X(AppliedValueRelationship) X(Approval) X(ApprovalActorRelationship) X(ApprovalPropertyRelationship)     \
    X(ApprovalRelationship) X(ArbitraryClosedProfileDef) X(ArbitraryOpenProfileDef)                          \
    X(ArbitraryProfileDefWithVoids) X(Asset) X(AsymmetricIShapeProfileDef) X(Axis1Placement)                 \
    X(Axis2Placement2D) X(Axis2Placement3D) X(Beam) X(BeamType) X(BezierCurve) X(BlobTexture) X(Block)       \
    X(BoilerType) X(BooleanClippingResult) X(BooleanResult) X(BoundaryCondition) X(BoundaryEdgeCondition)    \
    X(BoundaryFaceCondition) X(BoundaryNodeCondition) X(BoundaryNodeConditionWarping) X(BoundedCurve)        \
    X(BoundedSurface) X(BoundingBox) X(BoxedHalfSpace) X(BSplineCurve) X(Building) X(BuildingElement)        \
    X(BuildingElementComponent) X(BuildingElementPart) X(BuildingElementProxy) X(BuildingElementProxyType)   \
    X(BuildingElementType) X(BuildingStorey) X(CableCarrierFittingType) X(CableCarrierSegmentType)           \
    X(CableSegmentType) X(CalendarDate) X(CartesianPoint) X(CartesianTransformationOperator)                 \
    X(CartesianTransformationOperator2D) X(CartesianTransformationOperator2DnonUniform)                      \
    X(CartesianTransformationOperator3D) X(CartesianTransformationOperator3DnonUniform)                      \
    X(CenterLineProfileDef) X(ChamferEdgeFeature) X(ChillerType) X(Circle) X(CircleHollowProfileDef)         \
    X(CircleProfileDef) X(Classification) X(ClassificationItem) X(ClassificationItemRelationship)            \
    X(ClassificationNotation) X(ClassificationNotationFacet) X(ClassificationReference) X(ClosedShell)       \
    X(CoilType) X(ColourRgb) X(ColourSpecification) X(Column) X(ColumnType) X(ComplexProperty)               \
    X(CompositeCurve) X(CompositeCurveSegment) X(CompositeProfileDef) X(CompressorType) X(CondenserType)     \
    X(Condition) X(ConditionCriterion) X(Conic) X(ConnectedFaceSet) X(ConnectionCurveGeometry)               \
    X(ConnectionGeometry) X(ConnectionPointEccentricity) X(ConnectionPointGeometry)                          \
    X(ConnectionPortGeometry) X(ConnectionSurfaceGeometry) X(Constraint)                                     \
    X(ConstraintAggregationRelationship) X(ConstraintClassificationRelationship) X(ConstraintRelationship)   \
    X(ConstructionEquipmentResource) X(ConstructionMaterialResource) X(ConstructionProductResource)          \
    X(ConstructionResource) X(ContextDependentUnit) X(Control) X(ControllerType) X(ConversionBasedUnit)      \
    X(CooledBeamType) X(CoolingTowerType) X(CoordinatedUniversalTimeOffset) X(CostItem) X(CostSchedule)      \
    X(CostValue) X(Covering) X(CoveringType) X(CraneRailAShapeProfileDef) X(CraneRailFShapeProfileDef)       \
    X(CrewResource) X(CsgPrimitive3D) X(CsgSolid) X(CShapeProfileDef) X(CurrencyRelationship) X(CurtainWall) \
    X(CurtainWallType) X(Curve) X(CurveBoundedPlane) X(CurveStyle) X(CurveStyleFont)                         \
    X(CurveStyleFontAndScaling) X(CurveStyleFontPattern) X(DamperType) X(DateAndTime) X(DefinedSymbol)       \
    X(DerivedProfileDef) X(DerivedUnit) X(DerivedUnitElement) X(DiameterDimension) X(DimensionalExponents)   \
    X(DimensionCalloutRelationship) X(DimensionCurve) X(DimensionCurveDirectedCallout)                       \
    X(DimensionCurveTerminator) X(DimensionPair) X(Direction) X(DiscreteAccessory) X(DiscreteAccessoryType)  \
    X(DistributionChamberElement) X(DistributionChamberElementType) X(DistributionControlElement)            \
    X(DistributionControlElementType) X(DistributionElement) X(DistributionElementType)                      \
    X(DistributionFlowElement) X(DistributionFlowElementType) X(DistributionPort)                            \
    X(DocumentElectronicFormat) X(DocumentInformation) X(DocumentInformationRelationship)                    \
    X(DocumentReference) X(Door) X(DoorLiningProperties) X(DoorPanelProperties) X(DoorStyle)                 \
    X(DraughtingCallout) X(DraughtingCalloutRelationship) X(DraughtingPreDefinedColour)                      \
    X(DraughtingPreDefinedCurveFont) X(DraughtingPreDefinedTextFont) X(DuctFittingType) X(DuctSegmentType)   \
    X(DuctSilencerType) X(Edge) X(EdgeCurve) X(EdgeFeature) X(EdgeLoop) X(ElectricalBaseProperties)          \
    X(ElectricalCircuit) X(ElectricalElement) X(ElectricApplianceType) X(ElectricDistributionPoint)          \
    X(ElectricFlowStorageDeviceType) X(ElectricGeneratorType) X(ElectricHeaterType) X(ElectricMotorType)     \
    X(ElectricTimeControlType) X(Element) X(ElementarySurface) X(ElementAssembly) X(ElementComponent)        \
    X(ElementComponentType) X(ElementQuantity) X(ElementType) X(Ellipse) X(EllipseProfileDef)                \
    X(EnergyConversionDevice) X(EnergyConversionDeviceType) X(EnergyProperties) X(EnvironmentalImpactValue)  \
    X(EquipmentElement) X(EquipmentStandard) X(EvaporativeCoolerType) X(EvaporatorType)                      \
    X(ExtendedMaterialProperties) X(ExternallyDefinedHatchStyle) X(ExternallyDefinedSurfaceStyle)            \
    X(ExternallyDefinedSymbol) X(ExternallyDefinedTextFont) X(ExternalReference) X(ExtrudedAreaSolid)        \
    X(Face) X(FaceBasedSurfaceModel) X(FaceBound) X(FaceOuterBound) X(FaceSurface) X(FacetedBrep)            \
    X(FacetedBrepWithVoids) X(FailureConnectionCondition) X(FanType) X(Fastener) X(FastenerType)             \
    X(FeatureElement) X(FeatureElementAddition) X(FeatureElementSubtraction) X(FillAreaStyle)                \
    X(FillAreaStyleHatching) X(FillAreaStyleTiles) X(FillAreaStyleTileSymbolWithStyle) X(FilterType)         \
    X(FireSuppressionTerminalType) X(FlowController) X(FlowControllerType) X(FlowFitting) X(FlowFittingType) \
    X(FlowInstrumentType) X(FlowMeterType) X(FlowMovingDevice) X(FlowMovingDeviceType) X(FlowSegment)        \
    X(FlowSegmentType) X(FlowStorageDevice) X(FlowStorageDeviceType) X(FlowTerminal) X(FlowTerminalType)     \
    X(FlowTreatmentDevice) X(FlowTreatmentDeviceType) X(FluidFlowProperties) X(Footing) X(FuelProperties)    \
    X(FurnishingElement) X(FurnishingElementType) X(FurnitureStandard) X(FurnitureType) X(GasTerminalType)   \
    X(GeneralMaterialProperties) X(GeneralProfileProperties) X(GeometricCurveSet)                            \
    X(GeometricRepresentationContext) X(GeometricRepresentationItem) X(GeometricRepresentationSubContext)    \
    X(GeometricSet) X(Grid) X(GridAxis) X(GridPlacement) X(Group) X(HalfSpaceSolid) X(HeatExchangerType)     \
    X(HumidifierType) X(HygroscopicMaterialProperties) X(ImageTexture) X(Inventory) X(IrregularTimeSeries)   \
    X(IrregularTimeSeriesValue) X(IShapeProfileDef) X(JunctionBoxType) X(LaborResource) X(LampType)          \
    X(LibraryInformation) X(LibraryReference) X(LightDistributionData) X(LightFixtureType)                   \
    X(LightIntensityDistribution) X(LightSource) X(LightSourceAmbient) X(LightSourceDirectional)             \
    X(LightSourceGoniometric) X(LightSourcePositional) X(LightSourceSpot) X(Line) X(LinearDimension)         \
    X(LocalPlacement) X(LocalTime) X(Loop) X(LShapeProfileDef) X(ManifoldSolidBrep) X(MappedItem)            \
    X(Material) X(MaterialClassificationRelationship) X(MaterialDefinitionRepresentation) X(MaterialLayer)   \
    X(MaterialLayerSet) X(MaterialLayerSetUsage) X(MaterialList) X(MaterialProperties) X(MeasureWithUnit)    \
    X(MechanicalConcreteMaterialProperties) X(MechanicalFastener) X(MechanicalFastenerType)                  \
    X(MechanicalMaterialProperties) X(MechanicalSteelMaterialProperties) X(Member) X(MemberType) X(Metric)   \
    X(MonetaryUnit) X(MotorConnectionType) X(Move) X(NamedUnit) X(Object) X(ObjectDefinition) X(Objective)   \
    X(ObjectPlacement) X(Occupant) X(OffsetCurve2D) X(OffsetCurve3D) X(OneDirectionRepeatFactor)             \
    X(OpeningElement) X(OpenShell) X(OpticalMaterialProperties) X(OrderAction) X(Organization)               \
    X(OrganizationRelationship) X(OrientedEdge) X(OutletType) X(OwnerHistory) X(ParameterizedProfileDef)     \
    X(Path) X(PerformanceHistory) X(PermeableCoveringProperties) X(Permit) X(Person)                         \
    X(PersonAndOrganization) X(PhysicalComplexQuantity) X(PhysicalQuantity) X(PhysicalSimpleQuantity)        \
    X(Pile) X(PipeFittingType) X(PipeSegmentType) X(PixelTexture) X(Placement) X(PlanarBox) X(PlanarExtent)  \
    X(Plane) X(Plate) X(PlateType) X(Point) X(PointOnCurve) X(PointOnSurface) X(PolygonalBoundedHalfSpace)   \
    X(Polyline) X(PolyLoop) X(Port) X(PostalAddress) X(PreDefinedColour) X(PreDefinedCurveFont)              \
    X(PreDefinedDimensionSymbol) X(PreDefinedItem) X(PreDefinedPointMarkerSymbol) X(PreDefinedSymbol)        \
    X(PreDefinedTerminatorSymbol) X(PreDefinedTextFont) X(PresentationLayerAssignment)                       \
    X(PresentationLayerWithStyle) X(PresentationStyle) X(PresentationStyleAssignment) X(Procedure)           \
    X(Process) X(Product) X(ProductDefinitionShape) X(ProductRepresentation)                                 \
    X(ProductsOfCombustionProperties) X(ProfileDef) X(ProfileProperties) X(Project) X(ProjectionCurve)       \
    X(ProjectionElement) X(ProjectOrder) X(ProjectOrderRecord) X(Property) X(PropertyBoundedValue)           \
    X(PropertyConstraintRelationship) X(PropertyDefinition) X(PropertyDependencyRelationship)                \
    X(PropertyEnumeratedValue) X(PropertyEnumeration) X(PropertyListValue) X(PropertyReferenceValue)         \
    X(PropertySet) X(PropertySetDefinition) X(PropertySingleValue) X(PropertyTableValue)                     \
    X(ProtectiveDeviceType) X(Proxy) X(PumpType) X(QuantityArea) X(QuantityCount) X(QuantityLength)          \
    X(QuantityTime) X(QuantityVolume) X(QuantityWeight) X(RadiusDimension) X(Railing) X(RailingType) X(Ramp) \
    X(RampFlight) X(RampFlightType) X(RationalBezierCurve) X(RectangleHollowProfileDef)                      \
    X(RectangleProfileDef) X(RectangularPyramid) X(RectangularTrimmedSurface) X(ReferencesValueDocument)     \
    X(RegularTimeSeries) X(ReinforcementBarProperties) X(ReinforcementDefinitionProperties)                  \
    X(ReinforcingBar) X(ReinforcingElement) X(ReinforcingMesh) X(RelAggregates) X(RelAssigns)                \
    X(RelAssignsTasks) X(RelAssignsToActor) X(RelAssignsToControl) X(RelAssignsToGroup)                      \
    X(RelAssignsToProcess) X(RelAssignsToProduct) X(RelAssignsToProjectOrder) X(RelAssignsToResource)        \
    X(RelAssociates) X(RelAssociatesAppliedValue) X(RelAssociatesApproval) X(RelAssociatesClassification)    \
    X(RelAssociatesConstraint) X(RelAssociatesDocument) X(RelAssociatesLibrary) X(RelAssociatesMaterial)     \
    X(RelAssociatesProfileProperties) X(Relationship) X(Relaxation) X(RelConnects) X(RelConnectsElements)    \
    X(RelConnectsPathElements) X(RelConnectsPorts) X(RelConnectsPortToElement)                               \
    X(RelConnectsStructuralActivity) X(RelConnectsStructuralElement) X(RelConnectsStructuralMember)          \
    X(RelConnectsWithEccentricity) X(RelConnectsWithRealizingElements) X(RelContainedInSpatialStructure)     \
    X(RelCoversBldgElements) X(RelCoversSpaces) X(RelDecomposes) X(RelDefines) X(RelDefinesByProperties)     \
    X(RelDefinesByType) X(RelFillsElement) X(RelFlowControlElements) X(RelInteractionRequirements)           \
    X(RelNests) X(RelOccupiesSpaces) X(RelOverridesProperties) X(RelProjectsElement)                         \
    X(RelReferencedInSpatialStructure) X(RelSchedulesCostItems) X(RelSequence) X(RelServicesBuildings)       \
    X(RelSpaceBoundary) X(RelVoidsElement) X(Representation) X(RepresentationContext) X(RepresentationItem)  \
    X(RepresentationMap) X(Resource) X(RevolvedAreaSolid) X(RibPlateProfileProperties) X(RightCircularCone)  \
    X(RightCircularCylinder) X(Roof) X(Root) X(RoundedEdgeFeature) X(RoundedRectangleProfileDef)             \
    X(SanitaryTerminalType) X(ScheduleTimeControl) X(SectionedSpine) X(SectionProperties)                    \
    X(SectionReinforcementProperties) X(SensorType) X(ServiceLife) X(ServiceLifeFactor) X(ShapeAspect)       \
    X(ShapeModel) X(ShapeRepresentation) X(ShellBasedSurfaceModel) X(SimpleProperty) X(Site) X(SIUnit)       \
    X(Slab) X(SlabType) X(SlippageConnectionCondition) X(SolidModel) X(SoundProperties) X(SoundValue)        \
    X(Space) X(SpaceHeaterType) X(SpaceProgram) X(SpaceThermalLoadProperties) X(SpaceType)                   \
    X(SpatialStructureElement) X(SpatialStructureElementType) X(Sphere) X(StackTerminalType) X(Stair)        \
    X(StairFlight) X(StairFlightType) X(StructuralAction) X(StructuralActivity) X(StructuralAnalysisModel)   \
    X(StructuralConnection) X(StructuralConnectionCondition) X(StructuralCurveConnection)                    \
    X(StructuralCurveMember) X(StructuralCurveMemberVarying) X(StructuralItem) X(StructuralLinearAction)     \
    X(StructuralLinearActionVarying) X(StructuralLoad) X(StructuralLoadGroup) X(StructuralLoadLinearForce)   \
    X(StructuralLoadPlanarForce) X(StructuralLoadSingleDisplacement)                                         \
    X(StructuralLoadSingleDisplacementDistortion) X(StructuralLoadSingleForce)                               \
    X(StructuralLoadSingleForceWarping) X(StructuralLoadStatic) X(StructuralLoadTemperature)                 \
    X(StructuralMember) X(StructuralPlanarAction) X(StructuralPlanarActionVarying) X(StructuralPointAction)  \
    X(StructuralPointConnection) X(StructuralPointReaction) X(StructuralProfileProperties)                   \
    X(StructuralReaction) X(StructuralResultGroup) X(StructuralSteelProfileProperties)                       \
    X(StructuralSurfaceConnection) X(StructuralSurfaceMember) X(StructuralSurfaceMemberVarying)              \
    X(StructuredDimensionCallout) X(StyledItem) X(StyledRepresentation) X(StyleModel) X(SubContractResource) \
    X(Subedge) X(Surface) X(SurfaceCurveSweptAreaSolid) X(SurfaceOfLinearExtrusion) X(SurfaceOfRevolution)   \
    X(SurfaceStyle) X(SurfaceStyleLighting) X(SurfaceStyleRefraction) X(SurfaceStyleRendering)               \
    X(SurfaceStyleShading) X(SurfaceStyleWithTextures) X(SurfaceTexture) X(SweptAreaSolid) X(SweptDiskSolid) \
    X(SweptSurface) X(SwitchingDeviceType) X(SymbolStyle) X(System) X(SystemFurnitureElementType) X(Table)   \
    X(TableRow) X(TankType) X(Task) X(TelecomAddress) X(Tendon) X(TendonAnchor) X(TerminatorSymbol)          \
    X(TextLiteral) X(TextLiteralWithExtent) X(TextStyle) X(TextStyleFontModel) X(TextStyleForDefinedFont)    \
    X(TextStyleTextModel) X(TextStyleWithBoxCharacteristics) X(TextureCoordinate)                            \
    X(TextureCoordinateGenerator) X(TextureMap) X(TextureVertex) X(ThermalMaterialProperties) X(TimeSeries)  \
    X(TimeSeriesReferenceRelationship) X(TimeSeriesSchedule) X(TimeSeriesValue)                              \
    X(TopologicalRepresentationItem) X(TopologyRepresentation) X(TransformerType) X(TransportElement)        \
    X(TransportElementType) X(TrapeziumProfileDef) X(TrimmedCurve) X(TShapeProfileDef) X(TubeBundleType)     \
    X(TwoDirectionRepeatFactor) X(TypeObject) X(TypeProduct) X(UnitaryEquipmentType) X(UnitAssignment)       \
    X(UShapeProfileDef) X(ValveType) X(Vector) X(Vertex) X(VertexBasedTextureMap) X(VertexLoop)              \
    X(VertexPoint) X(VibrationIsolatorType) X(VirtualElement) X(VirtualGridIntersection) X(Wall)             \
    X(WallStandardCase) X(WallType) X(WasteTerminalType) X(WaterProperties) X(Window)                        \
    X(WindowLiningProperties) X(WindowPanelProperties) X(WindowStyle) X(WorkControl) X(WorkPlan)             \
    X(WorkSchedule) X(Zone) X(ZShapeProfileDef)
// clang-format on

enum class IFCEntityType : int {
#define QUORBIN_ENUMERATOR(name) Ifc##name,
    QUORBIN_IFC_ENTITY_TYPES(QUORBIN_ENUMERATOR)
#undef QUORBIN_ENUMERATOR
        UNKNOWN,
};

// Returns names like "IfcWALL". For an invalid number, warns and returns "UNKNOWN".
QUORBIN_API const char* getIFCEntityName(IFCEntityType type);
